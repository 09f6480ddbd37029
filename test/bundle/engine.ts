/*
 * Runs code in a separate V8 context whose global object is shaped like a phone's. The built-ins
 * in MISSING are deleted first, then timers, a scheduler and a few globals are added, and the
 * app's code comes in later through the returned run. The app's timers go through the shared
 * Clocks, which can hold them back, while scheduler work uses Node's own setTimeout. Both pass
 * through one guard, which reports errors and goes quiet after stop.
 */
import vm from 'node:vm';
import type { Clocks } from './clocks';

/** What Node's engine has and a phone's lacks. */
const MISSING = {
  globalThis: 'Atomics FinalizationRegistry Iterator SharedArrayBuffer WebAssembly',
  Array: 'fromAsync',
  'Array.prototype': 'toSorted',
  'Object.getPrototypeOf(Object.getPrototypeOf([].values()))':
    'drop every filter find flatMap forEach map reduce some take toArray',
  Intl: 'DisplayNames DurationFormat ListFormat Locale PluralRules RelativeTimeFormat Segmenter',
  'Intl.NumberFormat.prototype': 'formatRange formatToParts',
  Map: 'groupBy',
  Object: 'groupBy',
  'Set.prototype':
    'difference intersection isDisjointFrom isSubsetOf isSupersetOf symmetricDifference union',
  'String.prototype': 'isWellFormed toWellFormed',
};

export interface Engine {
  /** The app's global object, without the globals of Node or of a page. */
  phone: Record<string, any>;
  run: (code: string, filename?: string) => unknown;
  /** Copies data into objects of this engine: libraries accept no others as plain objects. */
  copy: <Data>(data: Data) => Data;
  /** Stops all timers. */
  stop: () => void;
}

/** Starts a JavaScript engine like a phone's. Errors in its timers go to `onError`. */
export function startEngine(clocks: Clocks, onError: (error: unknown) => void): Engine {
  const context = vm.createContext();
  const run = (code: string, filename?: string) => vm.runInContext(code, context, { filename });
  for (const [owner, names] of Object.entries(MISSING)) {
    // The owner is pasted in as an expression, so Array becomes: delete Array['fromAsync'].
    // Iterator itself is deleted in the first round, which is why its prototype is reached through
    // an array's iterator.
    run(`for (const name of '${names}'.split(' ')) delete ${owner}[name]`);
  }

  let isStopped = false;
  type Task = (...args: unknown[]) => void;
  const guarded =
    (task: Task) =>
    (...args: unknown[]) => {
      // Stopping clears no timer: those already set still fire, but end here.
      if (isStopped) return;
      try {
        task(...args);
      } catch (error) {
        // Catches only what a task throws directly; the rejection of an async task doesn't come
        // here.
        onError(error);
      }
    };
  const timer =
    (repeats: boolean) =>
    (task: Task, ms = 0, ...args: unknown[]) =>
      clocks.begin(() => guarded(task)(...args), ms, repeats);
  // Serves intervals too, because Node's clearTimeout accepts both kinds.
  const clearTimer = (number: number) => clocks.end(number);
  const later = (task: Task) => setTimeout(guarded(task));
  const phone = run('globalThis') as Engine['phone'];
  Object.assign(phone, {
    window: phone,
    global: phone,
    setTimeout: timer(false),
    clearTimeout: clearTimer,
    setInterval: timer(true),
    clearInterval: clearTimer,
    requestAnimationFrame: (task: Task) => timer(false)(() => task(performance.now()), 16),
    cancelAnimationFrame: clearTimer,
    nativeRuntimeScheduler: {
      unstable_scheduleCallback(_priority: number, run: (isLate: boolean) => unknown) {
        const task = { run: run as typeof run | null };
        const work = () => {
          const rest = task.run?.(false);
          // A task that returns a function has more to do: that function takes its place and runs
          // in a later turn.
          if (typeof rest !== 'function') return;
          task.run = rest as typeof run;
          later(work);
        };
        later(work);
        return task;
      },
      // The work already queued then finds no function to call and ends.
      unstable_cancelCallback: (task: { run: unknown }) => (task.run = null),
      unstable_now: () => performance.now(),
      unstable_shouldYield: () => false,
      unstable_getCurrentPriorityLevel: () => 3,
      unstable_requestPaint() {},
      unstable_ImmediatePriority: 1,
      unstable_UserBlockingPriority: 2,
      unstable_NormalPriority: 3,
      unstable_LowPriority: 4,
      unstable_IdlePriority: 5,
    },
    TextEncoder: class {
      /**
       * The array must be of this engine's own class, or the app's instanceof checks would fail.
       */
      encode = (text: string) => new phone.Uint8Array(Buffer.from(text));
    },
    HermesInternal: { hasPromise: () => true, getRuntimeProperties: () => ({}) },
  });
  // Parsing with the phone's JSON gives the result that engine's prototypes. Functions and
  // undefined members are lost on the way, and undefined itself makes the parser throw.
  const copy = <Data>(data: Data): Data => phone.JSON.parse(JSON.stringify(data));
  return { phone, run, copy, stop: () => (isStopped = true) };
}
