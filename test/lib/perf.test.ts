/**
 * Runs the performance watchdog on a clock that the tests move by hand. `start` loads a fresh copy
 * of the module with or without its switch, `round` moves the measured clock further than the fake
 * timers, and what the module logs lands, parsed, in `lines`. The difference between the two
 * clocks is the lag that a phase has to report.
 */
type Perf = typeof import('@/lib/perf');

let now = 0;
let lines: Record<string, unknown>[] = [];
beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['performance'] });
  jest.spyOn(performance, 'now').mockImplementation(() => now);
  lines = [];
  jest.spyOn(console, 'log').mockImplementation((line: string) => {
    lines.push(JSON.parse(line.replace(/^KELVOR_PERF /, '')));
  });
});
afterEach(() => {
  jest.restoreAllMocks();
  delete process.env.EXPO_PUBLIC_PERF_LOCAL;
});

function start(switchedOn: boolean): Perf {
  if (switchedOn) process.env.EXPO_PUBLIC_PERF_LOCAL = '1';
  let perf!: Perf;
  jest.isolateModules(() => {
    perf = require('@/lib/perf');
  });
  return perf;
}

/** Lets one timer fire this many ms late. */
function round(late: number): void {
  now += 16 + late;
  jest.advanceTimersByTime(16);
}

test('without the switch nothing is measured and no event is handled', () => {
  const perf = start(false);
  perf.startPerfWatchdog();
  perf.countPerfChatRowRender('c_1');
  perf.markPerfListShown();
  expect(perf.receivePerfHubEvent({ type: 'perf-start', phase: 'scroll' })).toBe(false);
  expect(lines).toEqual([]);
  expect(jest.getTimerCount()).toBe(0);
});

test('the start is measured once', () => {
  const perf = start(true);
  Object.assign(globalThis, { kelvorStartupModules: Array.from({ length: 61 }, (_, id) => id) });
  for (let i = 0; i < 2; i += 1) {
    perf.startPerfWatchdog();
    perf.markPerfListShown();
  }
  expect(lines.map(({ event }) => event)).toEqual([
    'js-start',
    'phase-start',
    'js-phase',
    'list-shown',
    'startup-modules',
    'startup-modules',
  ]);
  // The 61 ids take two lines: the last one starts at offset 60 and holds the single id left over.
  // The second pass of the loop adds nothing.
  expect(lines.at(-1)).toMatchObject({ offset: 60, total: 61, ids: [60] });
});

test('a phase reports late timers and renders', () => {
  const perf = start(true);
  const frame = (type: string, phase: string) => perf.receivePerfHubEvent({ type, phase });
  expect(frame('perf-start', 'scroll')).toBe(true);
  // This name is claimed as handled, yet it adds no line to the two expected at the end.
  expect(frame('perf-start', 'No Name')).toBe(true);
  expect(frame('chat', 'scroll')).toBe(false);
  round(0);
  round(4);
  round(30.123);
  for (const id of ['c_1', 'c_1', 'c_2']) perf.countPerfChatRowRender(id);
  for (const id of ['m_1', 'm_1']) perf.countPerfBubbleRender('c_1', id);
  now += 16 + 10; // blocked to the end
  frame('perf-stop', 'other');
  frame('perf-stop', 'scroll');
  frame('perf-stop', 'scroll');
  expect(jest.getTimerCount()).toBe(0);
  expect(lines).toHaveLength(2);
  // Four periods of 16 ms plus delays of 0, 4, 30.123 and 10 ms make 108.12 ms. The lag of 40.12
  // ms is 30.123 + 10, so the delay of 4 ms counts neither as lag nor as a stall. The fourth
  // sample comes from the stop itself, as no timer fired after the last delay.
  expect(lines[1]).toMatchObject({
    event: 'js-phase',
    name: 'scroll',
    durationMs: 108.12,
    timerLagMs: 40.12,
    longestTimerLagMs: 30.12,
    samples: 4,
    stalledSamples: 2,
    renders: { rowCommits: 3, uniqueRows: 2, bubbleCommits: 2, uniqueBubbles: 1 },
  });
});
