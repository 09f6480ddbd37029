/*
 * Measures how long the JavaScript thread is blocked by re-arming a short timer and noting how
 * late it fires, then prints the totals to the console as JSON. Start-up opens a first phase,
 * which ends when the chat list is shown; socket frames open and close later ones. Everything
 * hangs on the single `phase`: the render counters do nothing while it is unset, and it is set
 * only behind checks of PERF_LOCAL.
 */
import { dateNow } from '@/platform/time';
import { PERF_LOCAL } from './perf-switch';

/**
 * Measuring hooks of the developers' performance mode; in other builds they do nothing. One phase
 * is measured at a time: the delay of timers, and how many rows and bubbles are rendered.
 */
const SAMPLE_MS = 16;
const STALL_MS = 4;
const SLICE = 60;

interface Phase {
  name: string;
  start: number;
  expected: number;
  timer: ReturnType<typeof setTimeout> | undefined;
  samples: number;
  stalled: number;
  blocked: number;
  longest: number;
  rowCommits: number;
  bubbleCommits: number;
  /**
   * Distinct ids, so `rowCommits` minus the size of this set is the number of repeated renders.
   */
  rows: Set<string>;
  bubbles: Set<string>;
}

let phase: Phase | undefined;
let watching = false;
let listShown = false;

const report = (event: string, figures: object = {}) =>
  console.log(`KELVOR_PERF ${JSON.stringify({ event, epochMs: dateNow(), ...figures })}`);

const rounded = (ms: number) => Math.round(ms * 100) / 100;

/**
 * A timer due at 1000 that fires at 1030 is one stalled sample and adds 30 to `blocked`. A lag of
 * 4 ms or less raises only `samples`.
 */
function sample(current: Phase, now: number): void {
  const lag = Math.max(0, now - current.expected);
  current.samples += 1;
  if (lag <= STALL_MS) return;
  current.stalled += 1;
  current.blocked += lag;
  current.longest = Math.max(current.longest, lag);
}

/**
 * The next tick is due 16 ms after the last one really ran, so a long block is counted once and
 * doesn't make later ticks look late.
 */
function arm(current: Phase, now: number): void {
  current.expected = now + SAMPLE_MS;
  current.timer = setTimeout(() => {
    const late = performance.now();
    // Must come before `arm`, which overwrites `expected`.
    sample(current, late);
    arm(current, late);
  }, SAMPLE_MS);
}

function begin(name: string): void {
  // An open phase is closed first; otherwise its timer would go on re-arming itself.
  if (phase) end(phase.name);
  phase = {
    name,
    start: performance.now(),
    expected: 0,
    timer: undefined,
    samples: 0,
    stalled: 0,
    blocked: 0,
    longest: 0,
    rowCommits: 0,
    bubbleCommits: 0,
    rows: new Set(),
    bubbles: new Set(),
  };
  report('phase-start', { name });
  arm(phase, phase.start);
}

function end(name: string): void {
  const current = phase;
  // A stop for a phase that has ended or been replaced is ignored.
  if (current?.name !== name) return;
  phase = undefined;
  clearTimeout(current.timer);
  const now = performance.now();
  // Counts a block that held back the timer just cancelled, whose callback can't report it now. If
  // the timer wasn't due yet, the difference is negative and nothing is added.
  if (now - current.expected > STALL_MS) sample(current, now);
  report('js-phase', {
    name,
    durationMs: rounded(now - current.start),
    timerLagMs: rounded(current.blocked),
    longestTimerLagMs: rounded(current.longest),
    samples: current.samples,
    stalledSamples: current.stalled,
    renders: {
      rowCommits: current.rowCommits,
      uniqueRows: current.rows.size,
      bubbleCommits: current.bubbleCommits,
      uniqueBubbles: current.bubbles.size,
    },
  });
}

/** Called when the root layout's module loads. */
export function startPerfWatchdog(): void {
  if (!PERF_LOCAL || watching) return;
  watching = true;
  report('js-start');
  begin('cold-start');
}

/** Called when the chat list first shows chats. */
export function markPerfListShown(): void {
  if (!PERF_LOCAL || listShown) return;
  listShown = true;
  end('cold-start');
  report('list-shown');
  const ids = (globalThis as { kelvorStartupModules?: (string | number)[] }).kelvorStartupModules;
  // With 130 ids, this reports offsets 0, 60 and 120.
  for (let offset = 0; ids && offset < ids.length; offset += SLICE) {
    report('startup-modules', {
      offset,
      total: ids.length,
      ids: ids.slice(offset, offset + SLICE),
    });
  }
}

export function countPerfChatRowRender(chatId: string): void {
  if (!phase) return;
  phase.rowCommits += 1;
  phase.rows.add(chatId);
}

export function countPerfBubbleRender(chatId: string, messageId: string): void {
  if (!phase) return;
  phase.bubbleCommits += 1;
  phase.bubbles.add(`${chatId}/${messageId}`);
}

/** Lets a test start and end phases by socket. Returns true if the frame was handled. */
export function receivePerfHubEvent(frame: unknown): boolean {
  if (!PERF_LOCAL || typeof frame !== 'object' || frame === null) return false;
  const { type, phase: name } = frame as { type?: unknown; phase?: unknown };
  if (type !== 'perf-start' && type !== 'perf-stop') return false;
  if (typeof name === 'string' && /^[a-z0-9-]{1,40}$/.test(name)) {
    if (type === 'perf-start') begin(name);
    else end(name);
  }
  // A perf frame with an unusable name counts as handled too, but changes no phase.
  return true;
}
