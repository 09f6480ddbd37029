/*
 * Checks that navigation asked for too early is kept and carried out later. The first part drives
 * the queue alone, with a router whose readiness the test switches by hand; the last part renders
 * real screens behind a gate that stands for start-up. Between them are tables for the jump target
 * of a chat and for finding the screen of a path. Timers are fake throughout, so queued tasks wait
 * until a test runs the ticks.
 */
import { Stack, useNavigationContainerRef } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { useState } from 'react';
import { Text } from 'react-native';
import {
  chatHref,
  createNavigationQueue,
  isChatOpen,
  openChatScreen,
  router,
  useNavigationBridge,
} from '@/lib/navigation';
import { screenAt } from '@/lib/screens';
import { toast, useToast } from '@/lib/toast';

beforeEach(() => {
  jest.useFakeTimers();
});

describe('the navigation queue', () => {
  // The tasks in these tests never use the router, so an empty object will do.
  const aRouter = {} as Parameters<ReturnType<typeof createNavigationQueue>['bind']>[0];

  /** A queue, and a router that the test makes ready. */
  function aQueue() {
    const queue = createNavigationQueue();
    const done: string[] = [];
    // Kept where the tests can see it, to check that unbinding removes the listener.
    const listeners = new Set<() => void>();
    let ready = false;
    const readiness = {
      isReady: () => ready,
      subscribe: (listener: () => void) => {
        listeners.add(listener);
        return () => listeners.delete(listener);
      },
    };
    return {
      ...queue,
      done,
      listeners,
      // The optional function is asked when the task's turn comes; if it says no, the task is
      // dropped.
      ask: (name: string, isCurrent?: () => boolean) => queue.run(() => done.push(name), isCurrent),
      bind: () => queue.bind(aRouter, readiness),
      // The queue runs its tasks in a tick and not at once, so the ticks are run after the
      // listeners have heard of the change.
      becomes: (next: boolean) => {
        ready = next;
        for (const listener of listeners) listener();
        jest.runAllTicks();
      },
    };
  }

  test('keeps tasks until a router is ready, then runs them in order', () => {
    const queue = aQueue();
    queue.ask('first');
    const unbind = queue.bind();
    // A task added while another runs goes to the end, so "from inside" comes after "third", which
    // was already waiting.
    queue.run(() => {
      queue.done.push('second');
      queue.ask('from inside');
    });
    queue.ask('gone', () => false);
    queue.ask('third', () => true);
    jest.runAllTicks();
    expect(queue.done).toEqual([]);
    queue.becomes(true);
    expect(queue.done).toEqual(['first', 'second', 'third', 'from inside']);

    // Unbinding doesn't lose what is asked afterwards: "after" waits, the count stays at four, and
    // the next bind runs it, as the router is still ready.
    unbind();
    expect(queue.listeners.size).toBe(0);
    queue.ask('after');
    jest.runAllTicks();
    expect(queue.done).toHaveLength(4);
    queue.bind();
    jest.runAllTicks();
    expect(queue.done.at(-1)).toBe('after');
  });

  test('stops as soon as the router is no longer ready', () => {
    const queue = aQueue();
    queue.bind();
    queue.becomes(true);
    // The task itself makes the router unready, so the queue has to look again before each task
    // and not just once at the start.
    queue.run(() => queue.becomes(false));
    queue.ask('later');
    jest.runAllTicks();
    expect(queue.done).toEqual([]);
    queue.becomes(true);
    expect(queue.done).toEqual(['later']);
  });

  test('a failing task doesn’t stop the next ones', () => {
    const queue = aQueue();
    queue.bind();
    queue.becomes(true);
    queue.run(() => {
      throw new Error('no such route');
    });
    queue.ask('next');
    // The error comes out of the tick and isn't swallowed. The remaining tasks follow in a new
    // tick, hence the second run.
    expect(() => jest.runAllTicks()).toThrow('no such route');
    jest.runAllTicks();
    expect(queue.done).toEqual(['next']);
  });
});

// Only whole numbers above zero are jump targets, as a number or as text. Anything else opens the
// chat without a target.
test.each([
  ['15', '15'],
  [15, '15'],
  [0, null],
  [-3, null],
  [2.5, null],
  ['12a', null],
  [undefined, null],
])('the number %p makes the jump target %p', (given, seq) => {
  expect(chatHref('c_1', given)).toEqual(
    seq === null ? '/chat/c_1' : { pathname: '/chat/[id]', params: { id: 'c_1', seq } },
  );
});

// A fixed name wins over a parameter even when it is listed later: /chat/new is "chat/new", not a
// chat with the id "new". Where no fixed name exists, as in /course/edit/new, the word fills the
// parameter.
test.each([
  ['/chat/c_1?seq=5', 'chat/[id]', { id: 'c_1', seq: '5' }],
  ['/course/edit/new?chat=c_1', 'course/edit/[lid]', { lid: 'new', chat: 'c_1' }],
  ['/chat/new', 'chat/new', {}],
  ['/chat/%D9%86', undefined, undefined],
  ['/(tabs)/chats', undefined, undefined],
  ['/chat/c_1/more', undefined, undefined],
])('the path %p is the screen %p', (path, name, params) => {
  const names = ['chat/[id]', 'chat/new', 'course/[id]', 'course/edit/[lid]', 'link/[kind]/[ref]'];
  expect(screenAt(path, names)).toEqual(name && { name, params });
});

describe('with the screen router', () => {
  // Set each time Layout renders, so that the tests can open the gate and read the navigation
  // state from outside.
  let openGate: () => void;
  let container: ReturnType<typeof useNavigationContainerRef>;

  function Layout() {
    const [isOpen, setOpen] = useState(false);
    openGate = () => setOpen(true);
    container = useNavigationContainerRef();
    // The bridge hears whether the gate is open, because until then Layout renders no stack that
    // could take a navigation.
    useNavigationBridge(isOpen);
    if (!isOpen) return null;
    // Chat screens are told apart by their id alone, so the same chat with another jump target
    // uses the screen it already has.
    return (
      <Stack>
        <Stack.Screen name="chat/[id]" dangerouslySingular={(_name, params) => String(params.id)} />
      </Stack>
    );
  }

  const settle = () => act(() => jest.runAllTicks());
  // The stack of Layout lies inside the first route of the root. Each screen becomes its name and
  // the values of its parameters, such as "chat/[id] c_1 15".
  const screens = () =>
    container
      .getRootState()
      .routes[0]?.state?.routes.map(({ name, params }) =>
        [name, ...Object.values((params ?? {}) as object)].join(' '),
      );

  test('navigation during start-up isn’t lost, and a chat has only one screen', () => {
    const Screen = () => <Text>screen</Text>;
    // Both are asked for before anything is rendered, and must arrive in this order once the gate
    // opens.
    router.push('/about' as never);
    openChatScreen('c_1');
    renderRouter({ _layout: Layout, index: Screen, about: Screen, 'chat/[id]': Screen });
    settle();
    expect(isChatOpen('c_1')).toBe(false);
    act(() => openGate());
    settle();
    expect(screens()).toEqual(['index', 'about', 'chat/[id] c_1']);

    openChatScreen('c_2');
    settle();
    expect([isChatOpen('c_1'), isChatOpen('c_2'), isChatOpen('c_3')]).toEqual([true, true, false]);
    // The existing screen of c_1 returns with its new target, and c_2, which lay above it, leaves
    // the stack.
    openChatScreen('c_1', 15);
    settle();
    expect(screens()).toEqual(['index', 'about', 'chat/[id] c_1 15']);

    // Two screens lie above the index, so the third step back finds nothing to leave and must
    // change nothing.
    for (let i = 0; i < 3; i += 1) {
      router.back();
      settle();
    }
    expect(screens()).toEqual(['index']);
  });

  test('an error notice is still visible on the next screen, however slowly that renders', () => {
    const said = () => useToast.getState().notice?.text;
    const Screen = () => <Text>screen</Text>;
    const SlowScreen = () => {
      // Each render moves the clock on by two seconds, so by the time the screen is there, the
      // notice is no longer new.
      jest.setSystemTime(Date.now() + 2_000);
      return <Screen />;
    };
    renderRouter({ _layout: Layout, index: Screen, 'chat/[id]': SlowScreen });
    settle();
    act(() => openGate());
    openChatScreen('c_1');
    // Said after the chat was asked for but before it is shown: the notice has to outlast this
    // change of screen, and goes with the next one.
    toast('No photo', 'err');
    settle();
    expect(screens()).toEqual(['index', 'chat/[id] c_1']);
    expect(said()).toBe('No photo');
    router.back();
    settle();
    expect(said()).toBeUndefined();
  });
});
