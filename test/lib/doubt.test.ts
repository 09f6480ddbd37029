/*
 * Tests what becomes of a request that creates or decides something when its answer doesn't
 * arrive. The app then looks the result up and ends as done, unclear or done before; an unclear
 * request is kept in `doubts`, where a later press or a restarted app finds it. Most tests set a
 * fault on the local server, press through `submit` and wait for the "No answer yet" notice before
 * they change the server's data. Modules are reset before each test, so the helpers require them
 * at the time of the call.
 */
import { dollars } from '@/lib/currency';
import type { LessonPlayRecord, MeRecord } from '@/lib/records';
import { addAcademy } from '../../server/api/academy';
import { addCampaign } from '../../server/api/ad';
import { addLesson, askAboutLesson } from '../../server/api/course';
import { setKyc } from '../../server/api/earnings';
import { bookInWallet } from '../../server/api/wallet';
import { serverForAll } from '../local-server';
import { repeatAsBrowsersDo } from './repeating-browser';
import { endLongWaits, shortenPauses } from './short-pauses';

const server = serverForAll();

type Lesson = LessonPlayRecord['lesson'];
type Campaigns = typeof import('@/ui/ads/campaigns');
let ads: Campaigns;
let pauses: number[];
let me: string;

/**
 * Also sets `me`, which the helpers use as the advertiser, and puts $100 in the wallet; an ad from
 * `ad` takes $10 unless a test says otherwise.
 */
async function signIn(name: string) {
  const api = require('@/lib/api') as typeof import('@/lib/api');
  await api.setToken(server.signIn(name));
  server.join('lobby', name, { role: 'owner' });
  me = server.user(name).id;
  bookInWallet(server.world, me, { kind: 'Top-up', amount: dollars(100) });
}

beforeEach(async () => {
  // Gives the test modules without earlier doubts, notices or token. The address has to be set
  // before the sign-in loads the API and before the campaigns are required.
  jest.resetModules();
  server.world.features.ads = true;
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  // Makes an account name from the test's name, such as `alostrequestislookedupfor20seconds`, so
  // that tests don't see one another's ads.
  await signIn(expect.getState().currentTestName!.replace(/\W/g, '').toLowerCase());
  ads = require('@/ui/ads/campaigns') as Campaigns;
  pauses = shortenPauses();
});
afterEach(() => {
  const memory =
    require('@/lib/store/session/session-memory') as typeof import('@/lib/store/session/session-memory');
  memory.forgetSession();
  jest.restoreAllMocks();
});

const toasts = () => (require('@/lib/toast') as typeof import('@/lib/toast')).useToast;
const notice = () => toasts().getState().notice?.text;
/**
 * Looks at the present notice first, so a text that came before the call isn't missed. It doesn't
 * reject: a notice that never comes shows up as a test that times out.
 */
const untilTold = (text: RegExp) =>
  new Promise<void>((told) => {
    if (text.test(notice() ?? '')) told();
    toasts().subscribe((now) => text.test(now.notice?.text ?? '') && told());
  });
const CHECKING = /^No answer yet/;

const ad = (title: string) => ({ title, body: '', budget_usd: dollars(10), chat: 'lobby' });
/** The doubts that are stored for the next start. */
const keptDoubts = () =>
  (require('@/lib/db') as typeof import('@/lib/db')).keptMap<object>('doubts');
const titles = async () => (await ads.fetchCampaigns()).map(({ title }) => title);
/** Creates the ad late, or from another device of the account. */
const make = (title: string) =>
  void addCampaign(server.world, { ...ad(title), advertiser: me, budget: dollars(10) });

/**
 * Turns success and failure into plain strings, so that both can be compared in the same way and a
 * refused press doesn't end the test.
 */
const codeOf = (work: Promise<unknown>): Promise<string> =>
  work.then(
    () => 'done',
    (error: { code: string }) => error.code,
  );
const submit = (title: string, more: object = {}) =>
  codeOf(ads.submitAd({ ...ad(title), ...more }));

interface Case {
  /** Breaks the request. */
  fault: () => unknown;
  /** Runs while the app looks the request up. */
  meanwhile?: () => unknown;
  /**
   * The result of the first press, which submits "Kofee".
   */
  says: string;
  /** Runs before the next press, which submits "Coffee". */
  late?: () => unknown;
  /**
   * The result of the next press; without it there is none.
   */
  thenSays?: string;
  /**
   * The titles on the server at the end, in alphabetical order.
   */
  ends: string[];
}
/**
 * The server never gets this request, whereas `loseAnswer` lets it do the work and drops the
 * reply.
 */
const lose = () => server.loseRequest('POST /ads');

test.each<[string, Case]>([
  [
    'an ad whose answer was lost counts as created',
    { fault: () => server.loseAnswer('POST /ads'), says: 'done', ends: ['Kofee'] },
  ],
  [
    'an ad that a slow server creates after a gateway timeout counts as created',
    {
      fault: () => server.refuse('POST /ads', 504, 'server_error'),
      meanwhile: async () => {
        const looks = () => server.seen('GET /ads').length;
        // Lets three more look-ups reach the server before the ad exists, so an empty list at
        // first must not end the search.
        for (const until = looks() + 3; looks() < until;) await new Promise(setImmediate);
        make('Kofee');
      },
      says: 'done',
      ends: ['Kofee'],
    },
  ],
  [
    'a server error with a text of its own counts as an answer',
    {
      // Has the 5xx status of a failure but a specific code, so the press ends with that code
      // instead of `unclear`.
      fault: () => server.refuse('POST /ads', 503, 'ads_disabled'),
      says: 'ads_disabled',
      ends: [],
    },
  ],
  [
    'a request that never arrived ends as unclear and can be sent again',
    { fault: lose, says: 'unclear', thenSays: 'done', ends: ['Coffee'] },
  ],
  [
    'an ad from another device isn’t taken for the lost one',
    {
      fault: lose,
      meanwhile: () => make('Milk'),
      says: 'unclear',
      thenSays: 'done',
      ends: ['Coffee', 'Milk'],
    },
  ],
  [
    'the next press finds the earlier ad and sends nothing',
    {
      fault: lose,
      says: 'unclear',
      // The ad matches the first press, not the "Coffee" of the next one. A corrected title must
      // not lead to a second paid ad.
      late: () => make('Kofee'),
      thenSays: 'done_before',
      ends: ['Kofee'],
    },
  ],
  [
    'a new ad with an unexpected title stops the next press once',
    {
      fault: lose,
      says: 'unclear',
      // This title fits neither press, so the app can't tell whether it is the earlier ad. It
      // sends nothing, as `ends` shows, and leaves the user to look.
      late: () => make('K*fee'),
      thenSays: 'unclear',
      ends: ['K*fee'],
    },
  ],
])('%s', async (_, { fault, meanwhile, says, late, thenSays, ends }) => {
  fault();
  // Not awaited, because `meanwhile` has to run while the press is still looking.
  const pressed = submit('Kofee');
  if (meanwhile) {
    await untilTold(CHECKING);
    await meanwhile();
  }
  expect(await pressed).toBe(says);
  late?.();
  // Without `thenSays` both sides are undefined and no second press is made.
  expect(thenSays && (await submit('Coffee'))).toBe(thenSays);
  expect((await titles()).sort()).toEqual(ends);
});

test('a lost request is looked up for 20 seconds', async () => {
  lose();
  expect(await submit('Coffee')).toBe('unclear');
  // Adds up the recorded pauses instead of measuring time. Pauses of five seconds or more are left
  // out, as they aren't the short waits between look-ups.
  const waited = pauses.filter((ms) => ms < 5_000).reduce((sum, pause) => sum + pause, 500);
  expect(waited).toBeGreaterThanOrEqual(20_000);
  expect(waited).toBeLessThan(25_000);
});

// The second row starts with a stored doubt about "Tea", so the press has an earlier request to
// settle as well and must still keep to the minute.
test.each([
  ['', null],
  [', also after a restart', { before: [], sent: [{ body: ad('Tea') }], at: Date.now() }],
])('a press without an answer ends as unclear after a minute%s', async (_, kept) => {
  // Takes away the shortened pauses from the set-up; with them the fake clock wouldn't measure the
  // real limits.
  jest.restoreAllMocks();
  jest.useFakeTimers();
  if (kept) keptDoubts().put('advertisement', kept);
  let isSilent = false;
  jest.spyOn(globalThis, 'fetch').mockImplementation((_address, request) => {
    // From the first POST on nothing is answered, not even the look-ups. Earlier requests get an
    // empty list of campaigns.
    isSilent ||= request?.method === 'POST';
    return isSilent
      ? new Promise(() => undefined)
      : Promise.resolve(new Response('{"campaigns":[]}'));
  });
  const said = jest.fn();
  void submit('Coffee').then(said);
  await jest.advanceTimersByTimeAsync(55_000);
  expect(said).not.toHaveBeenCalled();
  // Brings the clock to 61 seconds, just past the minute.
  await jest.advanceTimersByTimeAsync(6_000);
  expect(said).toHaveBeenCalledWith('unclear');
  jest.useRealTimers();
});

test('a request that was sent too late to be looked up is looked up by the next press', async () => {
  jest.restoreAllMocks();
  jest.useFakeTimers();
  const campaigns: object[] = [];
  let posts = 0;
  // The first list request takes 29 seconds and later ones 100 ms, so the POST goes out when much
  // of the minute is already gone.
  let pause = 29_000;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (_address, request) => {
    if (request?.method === 'POST') {
      posts += 1;
      return new Promise(() => undefined);
    }
    await new Promise((passed) => setTimeout(passed, pause));
    pause = 100;
    return new Response(JSON.stringify({ campaigns }));
  });
  const first = submit('Coffee');
  await jest.advanceTimersByTimeAsync(61_000);
  expect(await first).toBe('unclear');
  const second = submit('Coffee');
  await jest.advanceTimersByTimeAsync(5_000);
  const target = { id: 'lobby', title: 'Lobby' };
  // The ad turns up five seconds into the second press, so it is that press which has to find it.
  campaigns.push({
    ...ad('Coffee'),
    id: '1',
    status: 'pending',
    target,
    budget: 10,
    views: 0,
    spent: 0,
  });
  await jest.advanceTimersByTimeAsync(10_000);
  // The second press has only looked; the single POST is that of the first.
  expect(posts).toBe(1);
  expect(await second).toBe('done_before');
  jest.useRealTimers();
});

test('a request repeated by the browser counts as done, but a real refusal is reported', async () => {
  jest.restoreAllMocks();
  repeatAsBrowsersDo();
  server.loseAnswer('POST /ads');
  // One ad leaves $40, which pays neither for a repeated delivery nor for "Tea". The refusal of
  // the repeat must not hide that the first delivery worked, while that of "Tea" is real.
  const budget_usd = dollars(60); // of 100
  expect(await submit('Coffee', { budget_usd })).toBe('done');
  expect(await submit('Tea', { budget_usd })).toBe('no_balance');
  expect(await titles()).toEqual(['Coffee']);
});

test('an unclear result is reported later, and the same request after that is a new one', async () => {
  const { publish } = require('@/lib/store/state') as typeof import('@/lib/store/state');
  publish({ online: true });
  lose();
  expect(await submit('Coffee')).toBe('unclear');
  make('Coffee');
  await untilTold(/^An earlier try went through/);
  // Moves the clock on by an hour for code that calls `getTime`. The mock reads `valueOf`, since
  // calling `getTime` here would recurse without end.
  jest.spyOn(Date.prototype, 'getTime').mockImplementation(function (this: Date) {
    return this.valueOf() + 3_600_000;
  });
  // The earlier try has been reported and is settled, so the same title now makes a second ad.
  expect(await submit('Coffee')).toBe('done');
  expect(await titles()).toEqual(['Coffee', 'Coffee']);
});

test('correcting a question that went through late replaces it', async () => {
  const { publish } = require('@/lib/store/state') as typeof import('@/lib/store/state');
  const { sendQuestion } =
    require('@/ui/course/lesson/send-question') as typeof import('@/ui/course/lesson/send-question');
  publish({ online: true, me: { id: me } as MeRecord });
  const chat = server.chat('school', { kind: 'community', course: true });
  server.join('school', me, { role: 'owner' });
  const lesson = addLesson(server.world, chat, { title: 'Knots' });
  server.write('school', 'eve', 'psst', { thread: me }); // private messages have numbers of their own
  const send = (text: string) =>
    codeOf(
      sendQuestion(
        { id: lesson.id, chat_id: 'school' } as Lesson,
        { t: 5, text, ask_bot: false },
        1,
      ),
    );
  server.loseRequest('POST /lessons/:id/questions');
  expect(await send('Wich rope?')).toBe('unclear');
  // Puts the question on the server by hand, as if the lost request had arrived late.
  askAboutLesson(server.world, chat, lesson, {
    account: me,
    t: 5,
    body: 'Wich rope?',
    askBot: false,
  });
  await untilTold(/^It went through/);
  expect(await send('Which rope?')).toBe('done');
  // The corrected text stands in place of the misspelt one, and the private message is untouched.
  expect(server.textsIn('school')).toEqual(['Which rope?', 'psst']);
});

test('an ad that a slow server creates after a restart of the app is paid once', async () => {
  const { getToken } = require('@/lib/api') as typeof import('@/lib/api');
  const held = server.hold('POST /ads');
  // This press belongs to the app before the restart; its result is dropped so that a failure
  // isn't left unhandled.
  void submit('Kofee').catch(() => undefined);
  await held.arrived;
  // The reset below stands for the restart and empties the modules, so the token and the stored
  // doubts are carried over by hand.
  const [token, kept] = [getToken(), keptDoubts().all()];

  jest.resetModules();
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  await (require('@/lib/api') as typeof import('@/lib/api')).setToken(token);
  for (const [about, doubt] of kept) keptDoubts().put(about, doubt);
  // `submit` reads this variable on each call; without the new value it would press in the old
  // app.
  ads = require('@/ui/ads/campaigns') as Campaigns;
  const pressed = submit('Coffee');
  await untilTold(CHECKING);
  // The server creates "Kofee" only now, while the new app is looking for it.
  held.release();
  expect(await pressed).toBe('done_before');
  expect(await titles()).toEqual(['Kofee']);
  // The doubt was settled by the press before, so this one is sent as a new ad.
  expect(await submit('Coffee')).toBe('done');
  expect(keptDoubts().all()).toEqual([]);
});

test('an unclear request is stored for the next start even if a later press is refused', async () => {
  lose();
  expect(await submit('Kofee')).toBe('unclear');
  server.refuse('POST /ads', 400, 'bad_budget');
  expect(await submit('Coffee')).toBe('bad_budget');
  // The refused "Coffee" has a clear answer and leaves no doubt behind, but its refusal must not
  // wipe out the one about "Kofee".
  const kept = JSON.stringify(keptDoubts().all());
  expect(kept).toMatch(/Kofee/);
  expect(kept).not.toMatch(/Coffee/);
});

test('an ad whose press still waits for the answer isn’t taken for an earlier one', async () => {
  const { publish } = require('@/lib/store/state') as typeof import('@/lib/store/state');
  publish({ online: true });
  lose();
  expect(await submit('Coffee')).toBe('unclear');
  // Two equal requests are open from here on: the first is unclear and the second is held on the
  // server.
  const answer = server.hold('POST /ads');
  const pressed = submit('Coffee');
  await answer.arrived;
  make('Coffee');
  // Time for repeated look-ups of the first one.
  await new Promise((passed) => setTimeout(passed, 200));
  // The new ad could belong to the press that is still waiting, so it must not be reported as the
  // first one's late success.
  expect(notice() ?? '').not.toMatch(/^An earlier try/);
  expect(keptDoubts().all()).not.toEqual([]);
  answer.release();
  expect(await pressed).toBe('done');
});

test('pressing again for an academy that an earlier try created opens it instead of refusing its handle', async () => {
  const { createAcademy } =
    require('@/ui/academy/create-academy') as typeof import('@/ui/academy/create-academy');
  const create = (name: string, handle: string) =>
    createAcademy({ name, handle, about: '', nickname: '' }).catch(({ code }) => String(code));
  server.loseRequest('POST /academies');
  expect(await create('Harbour', 'harbour')).toBe('unclear');
  const words = { name: 'Harbour', handle: 'harbour' };
  // Creates the academy on the server, as the lost request would have done late.
  const { id } = addAcademy(server.world, server.user(me), words, 'Ann');
  expect(await create('Harbour', 'harbour')).toBe(id);
  // The lost request doesn't appear in the server's log, so an empty log shows that the second
  // press sent nothing either.
  expect(server.seen('POST /academies')).toEqual([]);
});

test('a request from another screen waits for the first one, and isn’t sent after it', async () => {
  const held = server.hold('POST /ads');
  const all = Promise.all([submit('Kofee'), submit('Kofee'), submit('Coffee')]);
  await held.arrived;
  held.release();
  // The two equal presses share one result. The third differs in its title and learns that an
  // earlier request was done.
  expect(await all).toEqual(['done', 'done', 'done_before']);
  expect(await titles()).toEqual(['Kofee']);
});

test('a user who leaves during the look-up gets the result; pressing again shows why it takes long', async () => {
  const { hideLeftNotices } = require('@/lib/toast') as typeof import('@/lib/toast');
  server.loseAnswer('POST /ads');
  const first = submit('Coffee');
  await untilTold(CHECKING);
  hideLeftNotices();
  expect(notice()).toBeUndefined();
  const second = submit('Coffee');
  // Checked without a wait in between: the second press has to show the notice at once.
  expect(notice()).toMatch(CHECKING);
  expect(await Promise.all([first, second])).toEqual(['done', 'done']);
  // The notice was hidden when the user left, so the result is told by a new one.
  await untilTold(/^It went through/);
  expect(await titles()).toEqual(['Coffee']);
});

test('one account’s doubts don’t affect the next account', async () => {
  const { getToken, setToken } = require('@/lib/api') as typeof import('@/lib/api');
  // "Tea" belongs to the account named after this test, whose token is kept for the switch below.
  await ads.submitAd(ad('Tea'));
  const second = getToken();
  await signIn('first');
  jest.restoreAllMocks();
  endLongWaits();
  const held = server.hold('POST /ads');
  const pressed = submit('Coffee');
  await held.arrived;
  // The account changes while the first one's POST is still held, so its press can't learn the
  // result and ends as unclear.
  await setToken(second);
  for (const [about] of keptDoubts().all()) keptDoubts().forget(about); // as sign-out does
  expect(await pressed).toBe('unclear');
  held.release();
  await ads.submitAd(ad('Milk'));
  // The first account's "Coffee" neither blocks "Milk" nor appears in this list.
  expect(await titles()).toEqual(['Milk', 'Tea']);
});

test('a refused look-up leaves the request unclear', async () => {
  server.loseAnswer('POST /ads');
  const pressed = submit('Coffee');
  await untilTold(CHECKING);
  // A refused look-up doesn't show that the ad is missing, so it must not count as proof of
  // failure. "Coffee" does exist, as the last line shows.
  server.refuse('GET /ads', 403, 'forbidden');
  expect(await pressed).toBe('unclear');
  expect(await submit('Milk')).toBe('done'); // the user has checked the list
  expect(await titles()).toEqual(['Milk', 'Coffee']);
});

test('an ad that has ended by itself isn’t reported as stopped', async () => {
  jest.restoreAllMocks();
  // Creates an ad with the given status and then stops it.
  const stop = async (status: 'active' | 'done') => {
    const budget = dollars(10);
    const { id } = addCampaign(server.world, { ...ad('Tea'), advertiser: me, budget, status });
    return codeOf(ads.stopCampaign(id));
  };
  expect(await stop('done')).toBe('not_found'); // as the server says
  repeatAsBrowsersDo();
  // The first stop works but its answer is lost, and the repeat meets an ad that has already
  // ended. Here that counts as done, unlike the plain `not_found` above.
  server.loseAnswer('POST /ads/:id/stop');
  expect(await stop('active')).toBe('done');
});

test('a decision that went through late isn’t reported as an earlier try to check', async () => {
  const { publish } = require('@/lib/store/state') as typeof import('@/lib/store/state');
  const { verifyOwner } =
    require('@/ui/console/money/decisions') as typeof import('@/ui/console/money/decisions');
  publish({ online: true });
  server.world.accounts.get(me)!.platformAdmin = true;
  const kyc = { full_name: 'Ann', country: '', payout_method: '', note: '' };
  const { id } = server.user('lateowner');
  setKyc(server.world, id, { ...kyc, status: 'pending' });
  server.loseRequest('POST /admin/kyc/:uid');
  expect(await codeOf(verifyOwner(id))).toBe('unclear');
  // Sets the status on the server directly, as if the lost decision had arrived late.
  setKyc(server.world, id, { ...kyc, status: 'approved' });
  // Accepts both wordings, so that a wrong one fails in the comparison below instead of timing out
  // here.
  await untilTold(/^(It|An earlier try) went through/);
  expect(notice()).toBe('It went through after all');
});
