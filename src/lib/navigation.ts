import {
  type Href,
  type ImperativeRouter as Router,
  useNavigationContainerRef,
  useRouter,
} from 'expo-router';
import { routingQueue } from 'expo-router/build/global-state/routingQueue';
import { resolveHref } from 'expo-router/build/link/href';
import { useLayoutEffect } from 'react';
import { steadyNow } from '@/platform/time';
import { screenAt, screenOf } from './screens';
import { hideLeftNotices } from './toast';

/**
 * All navigation goes through one queue, which runs once the router is ready. So what is requested
 * during start-up, or by a notification that launched the app, is neither lost nor run too early.
 */
interface Task {
  run: (router: Router) => void;
  /** Checked right before the task runs; false drops it. */
  isCurrent?: () => boolean;
}

interface Readiness {
  isReady: () => boolean;
  subscribe: (listener: () => void) => () => void;
}

export interface NavigationQueue {
  bind: (router: Router, readiness: Readiness) => () => void;
  run: (task: Task['run'], isCurrent?: Task['isCurrent']) => void;
}

/** `onRun` is called before each task. */
export function createNavigationQueue(onRun = (): void => undefined): NavigationQueue {
  const tasks: Task[] = [];
  let binding: { router: Router; readiness: Readiness } | undefined;
  let scheduled = false;
  let draining = false;

  function request(): void {
    if (scheduled || draining || tasks.length === 0 || !binding) return;
    scheduled = true;
    queueMicrotask(drain);
  }

  function drain(): void {
    scheduled = false;
    const taken = binding;
    if (!taken?.readiness.isReady()) return;
    draining = true;
    try {
      while (tasks.length > 0 && binding === taken && taken.readiness.isReady()) {
        const task = tasks.shift();
        if (!task || task.isCurrent?.() === false) continue;
        onRun();
        task.run(taken.router);
      }
    } finally {
      draining = false;
      if (binding?.readiness.isReady()) request();
    }
  }

  return {
    bind(router, readiness) {
      const made = { router, readiness };
      binding = made;
      const unsubscribe = readiness.subscribe(request);
      request();
      return () => {
        unsubscribe();
        if (binding === made) binding = undefined;
      };
    },
    run(run, isCurrent) {
      tasks.push({ run, isCurrent });
      request();
    },
  };
}

/** When the navigation under way began; undefined when there is none. */
let setOutAt: number | undefined;

const queue = createNavigationQueue(() => {
  setOutAt = steadyNow();
});

export const router = {
  run: queue.run,
  push: (href: Href) => queue.run((bound) => bound.push(href)),
  replace: (href: Href) => queue.run((bound) => bound.replace(href)),
  navigate: (href: Href) => queue.run((bound) => bound.navigate(href)),
  dismissTo: (href: Href) => queue.run((bound) => bound.dismissTo(href)),
  setParams: (params: Parameters<Router['setParams']>[0]) =>
    queue.run((bound) => bound.setParams(params)),
  back: () =>
    queue.run((bound) => {
      if (bound.canGoBack()) bound.back();
    }),
};

/** Goes back; if a link opened this screen and nothing lies below it, goes to `href` instead. */
export const goBackOr = (href: Href, isCurrent?: Task['isCurrent']): void =>
  queue.run((bound) => {
    if (bound.canGoBack()) bound.back();
    else bound.replace(href);
  }, isCurrent);

/**
 * Returns to the chat list from any screen. Dismisses instead of pushing: the tabs already lie
 * below every screen, and a second copy would appear on the phone's back button.
 */
export const goToChats = (isCurrent?: Task['isCurrent']): void =>
  queue.run((bound) => bound.dismissTo('/(tabs)/chats'), isCurrent);

interface RootStack {
  key?: string;
  routeNames: string[];
  routes: { name: string; params?: object }[];
}

type Container = ReturnType<typeof useNavigationContainerRef>;

/** The container holds only the root layout; the screens are in the stack inside it. */
const rootStack = (container: Container): RootStack | undefined =>
  container.isReady()
    ? (container.getRootState().routes.find(({ state }) => state)?.state as RootStack | undefined)
    : undefined;

let readRootStack: () => RootStack | undefined = () => undefined;

/** The address of a chat's screen, at message `seq` if that is a valid number. */
export function chatHref(chatId: string, seq?: unknown): Href {
  const target = Number(seq ?? 0);
  return Number.isSafeInteger(target) && target > 0
    ? { pathname: '/chat/[id]', params: { id: chatId, seq: String(target) } }
    : screenOf('chat', chatId);
}

export const isChatOpen = (chatId: string): boolean =>
  !!readRootStack()?.routes.some(
    ({ name, params }) =>
      name === 'chat/[id]' && (params as { id?: string } | undefined)?.id === chatId,
  );

/** Returns to the chat's screen, or opens it. There is only one per chat. */
export function goToChat(
  bound: Router,
  chatId: string,
  seq?: unknown,
  href = chatHref(chatId, seq),
): void {
  if (isChatOpen(chatId)) bound.dismissTo(href);
  else bound.push(href);
}

export const openChatScreen = (chatId: string, seq?: unknown): void =>
  queue.run((bound) => goToChat(bound, chatId, seq));

/** Whether the chat's preview lies below the front screen. It forwards members to the chat. */
function liesOnPreview(chatId: string): boolean {
  const below = readRootStack()?.routes.at(-2);
  return below?.name === 'group/[id]' && (below.params as { id?: string }).id === chatId;
}

/** Replaces the front screen by the chat, or returns to the chat if it is open already. */
export const replaceWithChat = (chatId: string, isCurrent?: Task['isCurrent']): void =>
  queue.run((bound) => {
    if (isChatOpen(chatId)) {
      bound.dismissTo(chatHref(chatId));
      return;
    }
    // The preview must go: on the way back, it would forward the user to the chat again.
    if (liesOnPreview(chatId)) bound.dismiss();
    bound.replace(chatHref(chatId));
  }, isCurrent);

/** Opens the chat filtered to one sender's messages, until the user removes the filter. */
export function openChatOfSender(chatId: string, senderId: string): void {
  const params = { id: chatId, sender: senderId };
  queue.run((bound) => goToChat(bound, chatId, undefined, { pathname: '/chat/[id]', params }));
}

/** A router that pushes most screens by name, without the slow matching of paths. */
const quick = (bound: Router): Router => ({
  ...bound,
  push(href, options) {
    const payload = screenAt(resolveHref(href), readRootStack()?.routeNames ?? []);
    if (payload && !options) routingQueue.add({ type: 'PUSH', payload });
    else bound.push(href, options);
  },
});

/** Used by the root layout: connects the queue to the router once the app may show screens. */
export function useNavigationBridge(enabled: boolean): void {
  const bound = useRouter();
  const container = useNavigationContainerRef();

  useLayoutEffect(() => {
    readRootStack = () => rootStack(container);
    const routeKey = () =>
      container.isReady()
        ? (container.getCurrentRoute() as { key: string } | undefined)?.key
        : undefined;
    let inFront = routeKey();
    return container.addListener('state', () => {
      const next = routeKey();
      if (inFront !== undefined && next !== inFront) hideLeftNotices(setOutAt);
      inFront = next;
      setOutAt = undefined;
    });
  }, [container]);

  useLayoutEffect(() => {
    if (!enabled) return undefined;
    return queue.bind(quick(bound), {
      // Before its first render, a stack has no key and can't be navigated.
      isReady: () => !!rootStack(container)?.key,
      subscribe: (listener) => container.addListener('state', listener),
    });
  }, [bound, enabled, container]);
}
