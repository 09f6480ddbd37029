/*
 * Tries the exported motion timings at -0.3, a moment before their start.
 */
import * as motion from '@/ui/kit/motion/motion';

test('easings return 0 before their start, so that nothing moves backwards', () => {
  const timings = Object.values(motion).filter(
    (one): one is motion.MotionTiming => typeof one === 'object' && 'easing' in one,
  );
  // Without this, a filter that matches nothing would let the loop pass.
  expect(timings.length).toBeGreaterThan(5);
  for (const { easing } of timings)
    expect(Number((easing as (part: number) => number)(-0.3))).toBeCloseTo(0);
});
