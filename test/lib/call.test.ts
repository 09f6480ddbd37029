/*
 * Runs Bob's app against a local server and follows direct calls from the first ring to the end,
 * also when another of his devices answers or requests get lost. Ann's calls and the frames to Bob
 * are made directly on the server, and the other device is a plain HTTP request. The clock stands
 * still: later() moves it, while quiet() and eventually() let answers arrive. The app signs in
 * anew for each test, but the server stays, so its calls, faults and naming are reset before each
 * one.
 */
import type { HubFrame } from '@/lib/records';
import { type LocalServer, startServer } from '../../server';
import { callNaming, ring } from '../../server/api/voice';
import { appGoes, eventually, quiet, signIn, stopClock } from './store/live-phone';

/**
 * The name has to begin with 'mock', since Jest moves jest.mock above the imports and lets its
 * factory use only such variables. The arrow function in the factory looks the mock up when it's
 * called, by which time it exists.
 */
const mockHaptic = jest.fn();
jest.mock('@/platform/haptics', () => ({ haptic: (feeling: string) => mockHaptic(feeling) }));

let server: LocalServer;
let store: Awaited<ReturnType<typeof signIn>>;
let calls: typeof import('@/lib/call');
let shown: jest.SpyInstance;

const call = () => calls.useCall.getState().call;
const later = (ms: number) => jest.advanceTimersByTime(ms);
const annCalls = () => ring(server.world, server.chat('dm'), 'u_ann');
/**
 * Sends a frame without changing the call on the server, so a test can also tell the app things
 * that don't match the server's state.
 */
const tellBob = (type: string, call_id: string, more = {}) =>
  server.world.hub.toAccount('u_bob', { type, call_id, chat_id: 'dm', ...more } as HubFrame);
/**
 * Returns only when the app shows this call, so a test can act on it at once.
 */
const callBob = async () => {
  const { id } = annCalls();
  await eventually(() => expect(call()?.id).toBe(id));
  return id;
};

/** Bob's other device answers. The server tells the caller, and nobody else. */
const answerElsewhere = async (id: string) => {
  // Uses a token of its own, so the app under test can learn of the answer only through the
  // server.
  const headers = {
    authorization: `Bearer ${server.signIn('bob', 'windows')}`,
    'x-lang': 'en',
    'x-app-cap': 'support, private',
  };
  const answer = await fetch(`${server.api}/calls/${id}/accept`, { method: 'POST', headers });
  expect(answer.status).toBe(200);
};
/**
 * While a call rings, the app asks this every 2 seconds to see whether it still does.
 */
const LOOK = 'GET /calls/incoming';
/**
 * The call as the server sees it: 'ringing', 'active' or 'over'. call() is the view of Bob's
 * device, and many tests check that the two may differ.
 */
const stateOf = (id: string) => server.world.calls.get(id)?.state;

beforeAll(async () => {
  server = await startServer();
  server.chat('dm', { kind: 'dm' });
  server.join('dm', 'ann');
  server.join('dm', 'bob');
});
afterAll(() => server.close());

beforeEach(async () => {
  stopClock();
  appGoes('active');
  server.liftFaults();
  server.world.calls.clear();
  // By default the server names the ringing calls when it's asked. Some tests switch that off.
  callNaming(server.world).isNamed = () => true;
  server.calls.length = 0;
  store = await signIn(server, 'bob');
  calls = require('@/lib/call');
  const { router } = require('@/lib/navigation') as typeof import('@/lib/navigation');
  // Nothing navigates here. The spy only collects the tasks and their checks for screens().
  shown = jest.spyOn(router, 'run').mockReturnValue();
  // Tests let Ann call right away, so the chat has to be there first.
  await eventually(() => expect(store.useStore.getState().chats['dm']).toBeDefined());
});
afterEach(async () => {
  // Ends what the test left running, so that no call or retry goes on into the next test.
  await store.logout();
  mockHaptic.mockClear();
  expect(server.mistakes).toEqual([]);
});

/** Screens that were asked for and are still wanted. */
const screens = () => {
  const push = jest.fn();
  // run() was replaced, so the tasks are carried out only here, with a push that merely records
  // the address.
  for (const [task, isCurrent] of shown.mock.calls) if (isCurrent()) task({ push });
  return push.mock.calls.flat();
};

test('an incoming call rings, pauses playback and can be answered', async () => {
  const { takeMediaFocus } = require('@/lib/media-focus') as typeof import('@/lib/media-focus');
  const song = { pause: jest.fn() };
  takeMediaFocus(song);
  const id = await callBob();
  expect(call()).toMatchObject({
    peerName: 'Ann',
    direction: 'in',
    status: 'ringing',
    token: null,
  });
  expect(song.pause).toHaveBeenCalled();
  expect(store.realtimeHold.call).toBe(true);
  expect(screens()).toEqual(['/call']);
  later(3_000);
  // One at the first ring and one more within the 3 seconds.
  expect(mockHaptic.mock.calls).toEqual([['warning'], ['warning']]);

  // A double tap must lead to one answered call, not to a failure of the second attempt.
  await Promise.all([calls.acceptCall(), calls.acceptCall()]);
  expect(call()).toMatchObject({ status: 'connecting', token: expect.any(String) });
  calls.connectedCall();
  // This frame stops the ringing when another device has answered. Here the app answered itself,
  // so it must not end its own call.
  tellBob('call_accepted', id);
  await quiet();
  // Longer than the 45 seconds of ringing and the 30 seconds of connecting: neither limit may hit
  // a call that's active, and the phone must not vibrate any more.
  later(60_000);
  expect(call()?.status).toBe('active');
  expect(mockHaptic).toHaveBeenCalledTimes(2);

  tellBob('call_end', 'another', { reason: 'ended' });
  tellBob('call_end', id, { reason: 'ended' });
  await eventually(() => expect(call()).toMatchObject({ status: 'ended', endReason: 'ended' }));
  expect(store.realtimeHold.call).toBe(false);
});

test('answering a call mutes the microphone in a voice room', async () => {
  const { attend } = require('@/lib/meeting/attend') as typeof import('@/lib/meeting/attend');
  const room = { follow: jest.fn(), join: jest.fn(), leave: jest.fn(), disableAudio: jest.fn() };
  const pass = () => undefined;
  const tell = { onOpen: pass, onEvent: pass, onJoined: pass, onFailed: pass };
  room.disableAudio.mockResolvedValue(undefined);
  room.leave.mockResolvedValue(undefined);
  const leave = attend(async () => room as never, 'token', tell);
  await callBob();
  await quiet();
  // Ringing alone doesn't mute the room, since the user may still reject the call.
  expect(room.disableAudio).not.toHaveBeenCalled();
  const held = server.hold('POST /calls/:id/accept');
  void calls.acceptCall();
  await held.arrived;
  // The answer to accept is still held, so the microphone goes off without waiting for the server.
  // Otherwise the room could hear the start of the call.
  expect(room.disableAudio).toHaveBeenCalled();
  held.release();
  leave();
});

test('an unanswered call ends as missed after 45 seconds, on the device and on the server', async () => {
  const id = await callBob();
  later(45_000);
  expect(call()).toMatchObject({ status: 'ended', endReason: 'missed' });
  await eventually(() => expect(server.world.calls.get(id)?.state).toBe('over'));
  expect(screens()).toEqual([]); // it ended before the screen could be shown
});

test('a call stops ringing when another device answers it', async () => {
  const id = await callBob();
  // The check waits at the server while the other device answers, so the answer it gets after the
  // release no longer names the call.
  const look = server.hold('GET /calls/incoming');
  later(2_000);
  await look.arrived;
  await answerElsewhere(id);
  look.release();
  await eventually(() => expect(call()).toMatchObject({ status: 'ended', endReason: 'ended' }));
  await quiet();
  // This device only stops ringing. It must not end the call, which goes on elsewhere.
  expect(stateOf(id)).toBe('active');

  server.world.calls.clear();
  calls.clearCall();
  // The second way to learn of it: a frame that arrives while the call still rings here.
  tellBob('call_accepted', await callBob());
  await eventually(() => expect(call()?.status).toBe('ended'));
});

test('a call keeps ringing when the check for it fails or also finds another call', async () => {
  const id = await callBob();
  const looks = () => server.seen('GET /calls/incoming').length;
  const talk = server.world.calls.get(id)!;
  const other = { ...talk, id: 'call_other' };
  server.refuse('GET /calls/incoming', 500, 'server_error');
  // The first check meets the refusal, the second finds another call ahead of this one, and the
  // third finds this one alone. None of them is a reason to stop ringing.
  for (const ringing of [[talk], [other, talk], [talk]]) {
    server.world.calls.clear();
    for (const one of ringing) server.world.calls.set(one.id, one);
    const before = looks();
    later(2_000);
    // Makes sure that a check really took place in this round, as the call would also ring on
    // without one.
    await eventually(() => expect(looks()).toBe(before + 1));
    await quiet();
    expect(call()).toMatchObject({ id, status: 'ringing' });
  }
});

// Each of these would normally tell the server something about the call. The other device has
// already answered it, so nothing that is sent may cut off that conversation.
test.each<[string, () => unknown]>([
  ['“Reject”', () => calls.declineCall()],
  ['a missed call here', () => later(45_000)],
  ['signing out', () => store.logout()],
  ['a second answer here', () => calls.acceptCall()],
])('%s doesn’t end the call that another device has answered', async (_, leave) => {
  const id = await callBob();
  await answerElsewhere(id);
  await leave();
  await quiet();
  // Gives delayed retries time to go out, so that one that does harm would show up.
  later(10_000);
  await quiet();
  expect(stateOf(id)).toBe('active');
  // After signing out there's no call at all, which counts as ended here.
  expect(call()?.status ?? 'ended').toBe('ended');
});

test('rejecting or answering offline doesn’t end a call that another device answers later', async () => {
  // With all three lost, the app can neither report what the user did nor find out whether the
  // call still rings.
  const dead = ['GET /calls/incoming', 'POST /calls/:id/decline', 'POST /calls/:id/accept'];
  for (const act of [calls.declineCall, calls.acceptCall]) {
    server.world.calls.clear();
    calls.clearCall();
    const id = await callBob();
    const heal = dead.map((pattern) => server.loseRequest(pattern, Infinity));
    // Not awaited, because retries wait for a clock that only this test moves.
    void act();
    await quiet();
    later(6_000); // time to pick up the other device
    await quiet();
    heal.forEach((mend) => mend());
    await answerElsewhere(id);
    // 48 seconds with a working connection again. A rejection or a hang-up that was still waiting
    // to be repeated would now reach the server and end the other device's conversation.
    for (let i = 0; i < 6; i += 1) {
      later(8_000);
      await quiet();
    }
    expect(stateOf(id)).toBe('active');
    expect(call()?.status).toBe('ended');
  }
});

test('“Reject” is retried as long as the call still rings', async () => {
  const id = await callBob();
  // Both the check and the first rejection get lost, so only a repeated attempt can stop the
  // ringing for Ann.
  server.loseRequest('GET /calls/incoming');
  server.loseRequest('POST /calls/:id/decline');
  void calls.declineCall();
  // The user sees the end at once, whatever becomes of the request.
  expect(call()).toMatchObject({ status: 'ended', endReason: 'declined' });
  await eventually(() => {
    // eventually() runs this repeatedly, and each run moves the clock on, so the pauses between
    // retries pass.
    later(500);
    expect(stateOf(id)).toBe('over');
  });
});

// Servers whose answer doesn't show whether this call still rings. The app must not take such an
// answer as the end of the call, nor as proof that nobody has answered elsewhere.
describe.each<[string, () => unknown]>([
  ['names no call', () => (callNaming(server.world).isNamed = () => false)],
  [
    'names only other calls',
    async () => {
      // The first call is named and the one in the test isn't: that an earlier call was named must
      // not make silence about the next one mean its end.
      await callBob();
      await quiet();
      server.world.calls.clear();
      calls.clearCall();
      callNaming(server.world).isNamed = () => false;
    },
  ],
  ['has no such address', () => server.refuse(LOOK, 404, 'not_found', { times: Infinity })],
  [
    'fails whenever it is asked',
    () => server.refuse(LOOK, 500, 'server_error', { times: Infinity }),
  ],
])('where the server %s', (_, prepare) => {
  // Runs after the outer beforeEach, which would otherwise reset the naming and the faults again.
  beforeEach(prepare);

  // Moves in steps of one second and lets answers arrive in between, since the next check may be
  // scheduled only after the last one was answered. One long jump would skip such chains.
  const ringFor = async (ms: number) => {
    for (let passed = 0; passed < ms; passed += 1_000) {
      later(1_000);
      await quiet();
    }
  };

  test('a call rings on and is rejected', async () => {
    const id = await callBob();
    await quiet();
    // Enough time for several checks, none of which may stop the ringing.
    await ringFor(8_000);
    expect(call()).toMatchObject({ id, status: 'ringing' });
    void calls.declineCall();
    await eventually(() => {
      later(500);
      expect(stateOf(id)).toBe('over');
    });
  });

  test('a call that rings out here doesn’t end a conversation on another device', async () => {
    const id = await callBob();
    await quiet();
    await answerElsewhere(id);
    later(45_000);
    expect(call()).toMatchObject({ status: 'ended', endReason: 'missed' });
    // Time for late requests. The app can't know here that another device has answered, so running
    // out of time must not make it end the call on the server.
    await ringFor(20_000);
    expect(stateOf(id)).toBe('active');
  });
});

test('a call that the server names late stops ringing when another device answers', async () => {
  callNaming(server.world).isNamed = () => false;
  const id = await callBob();
  await quiet();
  // First the server begins to name the call, then the other device answers. Each change is
  // followed by one check. Only because the first check found the call does its absence in the
  // second mean that it's over.
  for (const happens of [
    () => (callNaming(server.world).isNamed = () => true),
    () => answerElsewhere(id),
  ]) {
    expect(call()?.status).toBe('ringing');
    await happens();
    later(2_000);
    await quiet();
  }
  await eventually(() => expect(call()?.status).toBe('ended'));
});

test('an outgoing call rings until it is answered; a refused one leaves no call behind', async () => {
  await calls.startCall('dm');
  expect(call()).toMatchObject({ direction: 'out', status: 'ringing', peerName: 'Ann' });
  // In the same time an incoming call vibrates twice.
  later(3_000);
  expect(mockHaptic).not.toHaveBeenCalled();
  // For an outgoing call this frame means that the other side has answered, so the call goes on
  // instead of ending.
  tellBob('call_accepted', call()!.id);
  await eventually(() => expect(call()?.status).toBe('connecting'));
  await calls.endCall();
  // The call has already ended, so a second end must not replace the reason.
  await calls.endCall('failed');
  expect(call()?.endReason).toBe('ended');
  calls.clearCall();

  server.refuse('POST /calls', 403, 'dm_only');
  await expect(calls.startCall('dm')).rejects.toMatchObject({ code: 'dm_only' });
  // No ended call either: the caller of startCall gets the error, and no call screen has anything
  // to show.
  expect(call()).toBeNull();
});

test('a second call is declined while the first rings, whichever the server names', async () => {
  const first = await callBob();
  // The same call announced again must not be taken for a second one, or the app would decline the
  // call that's ringing.
  tellBob('call', first); // told twice
  // A copy under another id, put straight into the server's calls, since ring() would start a call
  // of its own.
  const second = { ...server.world.calls.get(first)!, id: 'call_other' };
  server.world.calls.set(second.id, second);
  tellBob('call', second.id);
  await eventually(() => expect(stateOf(second.id)).toBe('over'));
  expect(call()).toMatchObject({ id: first, status: 'ringing' });

  // Now the server names the other call as well. Rejecting must still reach the first.
  second.state = 'ringing'; // somebody else calls again
  await calls.declineCall();
  expect(stateOf(first)).toBe('over');
});

test('a call rings after another device has taken and ended the one before', async () => {
  const first = await callBob();
  await quiet();
  server.world.calls.get(first)!.state = 'over'; // nobody tells this device
  // Time for one check, which is the only way for this device to notice.
  later(2_000);
  await eventually(() => expect(call()?.status).toBe('ended'));
  // The ended call hasn't been cleared, and it must not keep the next one from ringing.
  const second = await callBob();
  expect(call()).toMatchObject({ id: second, status: 'ringing' });
});

test('incoming calls are ignored while direct calls are switched off', async () => {
  // A value that isn't a boolean must count as switched off.
  server.world.features.direct_calls = 'maybe';
  await store.refreshMe();
  tellBob('call', 'call_x');
  await quiet();
  expect(call()).toBeNull();
  // The server is shared by all tests, and beforeEach doesn't reset its features.
  server.world.features.direct_calls = true;
});

test.each([[{}], [{ direct_calls: false }]])(
  'a tapped call notification rings even with the stored feature switches %j',
  async (features) => {
    const { openFromNotification } = require('@/lib/shell/notification-taps');
    // Puts old switches into the store, while on the server direct calls are on. A tap may open
    // the app before it has loaded the current ones, so the stored ones must not silence the call.
    store.useStore.setState({ features });
    const { id } = annCalls();
    await openFromNotification({ type: 'call', chat_id: 'dm' });
    expect(call()).toMatchObject({ id, status: 'ringing', peerName: 'Ann' });
  },
);

test('signing out hangs up', async () => {
  const id = await callBob();
  await calls.acceptCall();
  await store.logout();
  expect(call()).toBeNull();
  expect(store.realtimeHold.call).toBe(false);
  // Hanging up has to reach the server although the session is being closed, or Ann would stay in
  // the call.
  await eventually(() => expect(server.world.calls.get(id)?.state).toBe('over'));
});

test('a call ends on both sides when the response to answering it is lost', async () => {
  const id = await callBob();
  // The server has accepted the call, but the app never hears of it. It has to give up and hang
  // up, and since the first hang-up gets lost too, it must send it again. Otherwise Ann would wait
  // in a call without Bob.
  server.loseAnswer('POST /calls/:id/accept');
  server.loseRequest('POST /calls/:id/end');
  void calls.acceptCall();
  await quiet();
  later(500);
  await eventually(() => expect(call()).toMatchObject({ status: 'ended', endReason: 'failed' }));
  await quiet();
  // Lets the pause before the next attempt pass.
  later(500);
  await eventually(() => expect(stateOf(id)).toBe('over'));
});

test('declining stops its retries when the server never accepts it', async () => {
  await callBob();
  server.answerPage('POST /calls/:id/decline', { status: 404, times: Infinity });
  let isOver = false;
  void calls.declineCall().then(() => {
    isOver = true;
  });
  // Each run adds 8 seconds. The promise has to settle although every attempt is refused, so the
  // retries must have an end.
  await eventually(() => {
    later(8_000);
    expect(isOver).toBe(true);
  });
});

test('answering a call fails after 30 seconds without a response', async () => {
  await callBob();
  const held = server.hold('POST /calls/:id/accept');
  const accepted = calls.acceptCall();
  await held.arrived;
  // Just past the limit, with the request still held: the app has to give up by itself.
  later(31_000);
  await accepted;
  expect(call()).toMatchObject({ status: 'ended', endReason: 'failed' });
  held.release();
});

test('an answered call ends after 30 seconds if the caller never connects', async () => {
  const id = await callBob();
  await calls.acceptCall();
  // The limit is checked from both sides: at 29 seconds the call still connects, and at 30 it has
  // failed.
  later(29_000);
  expect(call()?.status).toBe('connecting');
  later(1_000);
  expect(call()).toMatchObject({ status: 'ended', endReason: 'failed' });
  await eventually(() => expect(server.world.calls.get(id)?.state).toBe('over'));
});

test('a refused answer ends the call; a late response doesn’t change the next call', async () => {
  await callBob();
  server.refuse('POST /calls/:id/accept', 409, 'call_over');
  await calls.acceptCall();
  expect(call()).toMatchObject({ status: 'ended', endReason: 'failed' });
  server.world.calls.clear();

  const first = await callBob();
  const held = server.hold('POST /calls/:id/accept');
  const accepted = calls.acceptCall();
  await held.arrived;
  // Ann hangs up while Bob's answer is still on its way.
  tellBob('call_end', first, { reason: 'ended' });
  await eventually(() => expect(call()?.status).toBe('ended'));
  server.world.calls.clear();
  const second = await callBob();
  // The answer to the first call arrives while the second rings. Its token must not get into the
  // second call, nor may that count as answered.
  held.release();
  await accepted;
  expect(call()).toMatchObject({ id: second, status: 'ringing', token: null });
});
