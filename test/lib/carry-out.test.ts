/*
 * Runs carryOut against a local server whose answers can be lost, held or refused, and checks when
 * it resolves and when it rejects. A refusal counts as success only if it proves the work done, as
 * not_member does for leaving a chat. The tests share one server, so beforeEach signs ann in
 * again, goes back online and empties the recorded calls before faults are set.
 */
import { addLesson, courseOf } from '../../server/api/course';
import { serverForAll } from '../local-server';
import { repeatAsBrowsersDo } from './repeating-browser';

const server = serverForAll();
const LEAVE = 'POST /chats/:id/leave';

let carryOut: typeof import('@/lib/carry-out').carryOut;
let publish: typeof import('@/lib/store/state').publish;
beforeEach(async () => {
  // The server's address is set before carry-out and the api are required and before setToken
  // runs.
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  ({ carryOut } = require('@/lib/carry-out') as typeof import('@/lib/carry-out'));
  ({ publish } = require('@/lib/store/state') as typeof import('@/lib/store/state'));
  const { setToken } = require('@/lib/api') as typeof import('@/lib/api');
  await setToken(server.signIn('ann'));
  publish({ online: true });
  server.calls.length = 0;
  server.log.length = 0;
  server.join('hall', 'tom', { role: 'owner' });
  server.join('hall', 'ann');
});
afterEach(() => jest.restoreAllMocks());

test('carryOut succeeds when the retry after a lost answer finds nothing left to do', async () => {
  server.loseAnswer(LEAVE);
  await carryOut(LEAVE, { id: 'hall' });
  expect(server.seen(LEAVE)).toHaveLength(2);
});

const school = () => {
  server.join('school', 'ann', { role: 'owner' });
  return server.chat('school', { kind: 'community', course: true });
};

// Both logged codes answer a repeat: the first request had already deleted the lesson or left the
// chat, so carryOut must take them as success.
test('carryOut succeeds when the browser itself has already repeated the request', async () => {
  repeatAsBrowsersDo();
  const { id } = addLesson(server.world, school(), { title: 'Knots' });
  server.loseAnswer('DELETE /lessons/:id');
  await carryOut('DELETE /lessons/:id', { id });
  expect(courseOf(server.world, school()).lessons).toEqual([]);
  server.loseAnswer(LEAVE);
  await carryOut(LEAVE, { id: 'hall' });
  expect(server.chat('hall').members.has('u_ann')).toBe(false);
  expect(server.log.map(({ code }) => code)).toEqual(['lesson_not_found', 'not_member']);
});

test('carryOut rejects a refusal that doesn’t prove the work is done', async () => {
  const { id } = addLesson(server.world, school(), { title: 'Knots' });
  // Joining again takes ann's rights away after the lesson exists, so the 403 leaves it undeleted.
  server.join('school', 'ann', { role: 'member', perms: [] });
  await expect(carryOut('DELETE /lessons/:id', { id })).rejects.toMatchObject({ status: 403 });
  // A proxy's 404 says nothing about the lesson.
  server.answerPage('DELETE /lessons/:id', { status: 404, times: Infinity });
  await expect(carryOut('DELETE /lessons/:id', { id })).rejects.toMatchObject({ status: 404 });
  // A missing scheduled message may have been sent.
  const sent = carryOut('DELETE /chats/:id/scheduled/:sid', { id: 'hall', sid: 's1' });
  await expect(sent).rejects.toMatchObject({ status: 404 });
});

test('carryOut gives up on repeated server errors, and at once when offline', async () => {
  const lift = server.refuse(LEAVE, 500, 'server_error', { times: Infinity });
  await expect(carryOut(LEAVE, { id: 'hall' })).rejects.toMatchObject({ status: 500 });
  // Without lifting the endless 500s, the offline case below could meet them too.
  lift();
  publish({ online: false });
  server.loseRequest(LEAVE);
  await expect(carryOut(LEAVE, { id: 'hall' })).rejects.toMatchObject({ code: 'offline' });
});

test('carryOut rejects as unclear when its patience is over, counted from the first try', async () => {
  // One hold for each of the two tries. The first ends after 1,000 ms of silence, which leaves the
  // second at most 800 of the 1,800 ms, too little for a silence of its own.
  const { release } = server.hold(LEAVE);
  const again = server.hold(LEAVE);
  const lost = carryOut(LEAVE, { id: 'hall' }, { patience: 1_800, longestSilence: 1_000 });
  await expect(lost).rejects.toMatchObject({ code: 'unclear' });
  expect(server.seen(LEAVE)).toHaveLength(2);
  release();
  again.release();
});

test('carryOut rejects as unclear after a minute of silence', async () => {
  // Fake timers must be in place before carryOut sets its own. The fetch never settles, so only
  // time can end it: not by 55 s, but by 55 + 7 = 62 s.
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => undefined));
  const said = jest.fn();
  carryOut(LEAVE, { id: 'hall' }).catch(({ code }) => said(code));
  await jest.advanceTimersByTimeAsync(55_000);
  expect(said).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(7_000);
  expect(said).toHaveBeenCalledWith('unclear');
  jest.useRealTimers();
});
