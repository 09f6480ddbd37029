/*
 * Drives jumps to a message on a simulated timeline and checks how they end: arrived, cancelled or
 * given up. `begin` asks the list to scroll, the ground reports the rows in view through `see`,
 * and the promise resolves to true only when the wanted row is among them. The toast is a shared
 * store, read to see what the user was told.
 */
import { useToast } from '@/lib/toast';
import { createJumps, type JumpGround } from '@/ui/chat/jump';
import type { TimelineRow } from '@/ui/chat/timeline-rows';
import { aMessage } from '../../records';

// A jump that finds nothing ends by a timer, which the last test moves forward instead of waiting.
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** A timeline of ten messages. The last one is in view until the list scrolls. */
function aTimeline({ shows = true } = {}) {
  const rows = Array.from({ length: 10 }, (_, i) => aMessage({ seq: i + 1 })).map((m) => ({
    ...({ type: 'msg', key: m.id, own: false } as object),
    m,
  })) as unknown as TimelineRow[];
  let inView = rows.slice(-1);
  const arrivals: unknown[] = [];
  const ground: JumpGround = {
    input: () => ({ rows, revision: 0, scope: '', exitScope: () => undefined }),
    list: () =>
      ({
        scrollToRow: async (index: number) => {
          // Scrolling puts exactly the wanted row in view. With `shows` off the view stays at the
          // last row, so the jump cannot succeed.
          if (shows) inView = rows.slice(index, index + 1);
        },
      }) as unknown as ReturnType<JumpGround['list']>,
    topIndex: () => rows.indexOf(inView[0]!),
    seqInView: () => 10,
    // `jumps` is declared further down; this works because the callback runs only after
    // `createJumps` has returned.
    look: () => jumps.see(inView),
    note: () => undefined,
    arrived: (...arrival) => arrivals.push(arrival),
    slide: () => undefined,
    seeking: () => undefined,
  };
  const jumps = createJumps('lobby', ground);
  return { jumps, arrivals };
}

test('a jump ends when its message is in view, and reports where it began', async () => {
  const { jumps, arrivals } = aTimeline();
  await expect(jumps.begin(4, 'end')).resolves.toBe(true);
  expect(arrivals).toEqual([['end', 4]]);
  expect(jumps.isUnderWay()).toBe(false);
});

// The first promise must resolve to false rather than hang, and its arrival must not be reported
// late.
test('a new jump cancels the previous one', async () => {
  const { jumps, arrivals } = aTimeline();
  const first = jumps.begin(4, 'end');
  jumps.end();
  const second = jumps.begin(6, null);
  await expect(Promise.all([first, second])).resolves.toEqual([false, true]);
  expect(arrivals).toEqual([[null, 6]]);
});

test('a message that never comes into view is reported as unavailable', async () => {
  const { jumps, arrivals } = aTimeline({ shows: false });
  const jump = jumps.begin(4, 'end');
  // The timers have to advance before the jump is awaited, since with fake timers the promise
  // would otherwise stay pending.
  await jest.advanceTimersByTimeAsync(3_000);
  await expect(jump).resolves.toBe(false);
  expect(useToast.getState().notice?.text).toBe('This message is no longer available');
  expect(arrivals).toEqual([]);
});
