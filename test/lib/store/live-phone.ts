/**
 * A phone with the app's store, signed in to a local server. Time is mocked, the network is real.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { AppState, type AppStateStatus } from 'react-native';
import { BRAND } from '@/lib/brand';
import { type LocalServer, startServer } from '../../../server';
import { eventually as eventuallyTrue } from '../eventually';

type Store = typeof import('@/lib/store');

const listeners = new Set<(next: AppStateStatus) => void>();
AppState.currentState = 'active';
AppState.addEventListener = (_event, listener) => {
  listeners.add(listener as (next: AppStateStatus) => void);
  return { remove: () => listeners.delete(listener as (next: AppStateStatus) => void) } as never;
};

/** The user leaves the app or comes back. */
export function appGoes(next: AppStateStatus): void {
  AppState.currentState = next;
  for (const listener of listeners) listener(next);
}

/** Timers stand still until a test moves them; sockets and the database don't need them. */
export const stopClock = (): void => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
};

/** Lets frames be drawn between the tries. The clock moves by 1 ms for each. */
export const eventually = (check: () => unknown): Promise<void> =>
  eventuallyTrue(() => {
    jest.advanceTimersByTime(1);
    return check();
  });

/** Waits for pending answers and events, where a test expects that nothing happens. */
export async function quiet(): Promise<void> {
  await wait(50);
  jest.advanceTimersByTime(32);
}

/** Signs in. All tests of a file share the server, since the app reads its address once. */
export async function signIn(server: LocalServer, name: string): Promise<Store> {
  BRAND.api = server.api;
  const store = require('@/lib/store') as Store;
  await store.finishDeviceLogin({ token: server.signIn(name), needs_profile: false });
  await eventually(() => expect(server.world.hub.isOpen(server.user(name).id)).toBe(true));
  return store;
}

export let server: LocalServer;
export let store: Store;
export const state = () => store.useStore.getState();

/** Before each test of a file, bob signs in to a world that `prepare` has made for it. */
export function bobSignsIn(prepare: () => void): void {
  beforeAll(async () => {
    server = await startServer();
  });
  afterAll(() => server.close());
  beforeEach(async () => {
    stopClock();
    appGoes('active');
    server.calls.length = 0;
    server.world.chats.clear();
    prepare();
    store = await signIn(server, 'bob');
    const his = [...server.world.chats.values()].filter(({ members }) => members.has('u_bob'));
    await eventually(() => expect(Object.keys(state().chats)).toHaveLength(his.length));
  });
  afterEach(async () => {
    server.liftFaults();
    server.reconnect();
    await store.logout();
    expect(server.mistakes).toEqual([]);
  });
}
