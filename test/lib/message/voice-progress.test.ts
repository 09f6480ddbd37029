/*
 * Checks what the waveform is told to do after a sound reports its position: stand still, go on,
 * or run to the end within the time left.
 */
import { AT_REST, barsOf, progressStep } from '@/ui/message/voice-progress';

const running = { at: 1000, pos: 2, total: 10, isRunning: true };

test.each([
  ['paused', running, { playing: false, pos: 5, total: 10 }, { kind: 'stand', at: 0.5 }],
  ['begins', AT_REST, { playing: true, pos: 0, total: 10 }, { kind: 'run', from: 0, ms: 10_000 }],
  ['as expected', running, { playing: true, pos: 3.3, total: 10 }, { kind: 'go on' }],
  [
    'a little off',
    running,
    { playing: true, pos: 3.5, total: 10 },
    { kind: 'run', from: null, ms: 6500 },
  ],
  ['far off', running, { playing: true, pos: 8, total: 10 }, { kind: 'run', from: 0.8, ms: 2000 }],
  [
    'another length',
    running,
    { playing: true, pos: 3, total: 12 },
    { kind: 'run', from: null, ms: 9000 },
  ],
  ['at its end', running, { playing: true, pos: 9.99, total: 10 }, { kind: 'stand', at: 0.999 }],
  ['of unknown length', AT_REST, { playing: true, pos: 3, total: 0 }, { kind: 'stand', at: 0 }],
])('the waveform of a sound: %s', (_, last, report, step) => {
  expect(progressStep(last, 2000, report).step).toEqual(step);
});

test('a waveform has a limited number of bars', () => {
  expect(barsOf(Array(100_000).fill(0.5)).length).toBeLessThan(200);
});
