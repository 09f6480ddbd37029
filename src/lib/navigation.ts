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
import { leaveNotices } from './toast';

/**
 * Everything that changes screens goes through one queue, which runs while the screen router can take it:
 * what is asked for during start-up, or by a notice that launched the app, is neither lost nor run too early.
 */
interface Task {
  run: (router: Router) => void;
  /** Asked when the task's turn comes; false drops it. */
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

/** `onRun` is told before each task. */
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

/** When the app set out for another screen, until it is there. */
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

/** To the screen below; to this one where a link led here and nothing lies below. */
export const goBackOr = (href: Href, isCurrent?: Task['isCurrent']): void =>
  queue.run((bound) => {
    if (bound.canGoBack()) bound.back();
    else bound.replace(href);
  }, isCurrent);

/**
 * Back to the chats, from wherever one is. The tabs lie beneath every screen already: another pair of them would
 * stand there again after the phone's back button.
 */
export const goToChats = (isCurrent?: Task['isCurrent']): void =>
  queue.run((bound) => bound.dismissTo('/(tabs)/chats'), isCurrent);

interface RootStack {
  key?: string;
  routeNames: string[];
  routes: { name: string; params?: object }[];
}

type Container = ReturnType<typeof useNavigationContainerRef>;

/** The container itself holds only the root layout; the screens are in the stack that the layout draws. */
const rootStack = (container: Container): RootStack | undefined =>
  container.isReady()
    ? (container.getRootState().routes.find(({ state }) => state)?.state as RootStack | undefined)
    : undefined;

let readRootStack: () => RootStack | undefined = () => undefined;

/** A chat's screen, at one of its messages when a usable number is given. */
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

/** One screen a chat: returns to it when it is there, and opens it otherwise. */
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

/** The community's preview lies below the screen in front. It leads its members into the chat by itself. */
function liesOnPreview(chatId: string): boolean {
  const below = readRootStack()?.routes.at(-2);
  return below?.name === 'group/[id]' && (below.params as { id?: string }).id === chatId;
}

/** The chat in place of the screen in front, or where it is open already. */
export const replaceWithChat = (chatId: string, isCurrent?: Task['isCurrent']): void =>
  queue.run((bound) => {
    if (isChatOpen(chatId)) {
      bound.dismissTo(chatHref(chatId));
      return;
    }
    // Whoever goes back from the chat would only be led there again.
    if (liesOnPreview(chatId)) bound.dismiss();
    bound.replace(chatHref(chatId));
  }, isCurrent);

/** The chat with this person's messages alone, until the user wants to see all of them again. */
export function openChatOfSender(chatId: string, senderId: string): void {
  const params = { id: chatId, sender: senderId };
  queue.run((bound) => goToChat(bound, chatId, undefined, { pathname: '/chat/[id]', params }));
}

/** The router, which opens most screens by their names instead of looking for them. */
const quick = (bound: Router): Router => ({
  ...bound,
  push(href, options) {
    const payload = screenAt(resolveHref(href), readRootStack()?.routeNames ?? []);
    if (payload && !options) routingQueue.add({ type: 'PUSH', payload });
    else bound.push(href, options);
  },
});

/** Called by the root layout: gives the queue its router once the app may show screens. */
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
      if (inFront !== undefined && next !== inFront) leaveNotices(setOutAt);
      inFront = next;
      setOutAt = undefined;
    });
  }, [container]);

  useLayoutEffect(() => {
    if (!enabled) return undefined;
    return queue.bind(quick(bound), {
      // A stack that is drawn for the first time has no key yet, and can't be navigated.
      isReady: () => !!rootStack(container)?.key,
      subscribe: (listener) => container.addListener('state', listener),
    });
  }, [bound, enabled, container]);
}
