/**
 * Compares the page's speed on a cheap phone's processor with a bare page or another build:
 *
 *   npm run bench
 *   npm run bench -- /tmp/before   (a copy of dist/test-page from before a change)
 *
 * The two take turns, since other work on this machine slows both. Only the ratio is meaningful.
 */
import fs from 'node:fs';
import { gzipSync } from 'node:zlib';
import { type Times, Visits } from './visits.mts';

const BUILD = 'dist/test-page';
const PAIRS = 10;

const FIGURES: Record<keyof Times, string> = {
  start: 'Start to the first of 1,000 chats',
  opening: 'Press on a chat to its messages',
  openingTask: '... longest task',
  pagingTask: 'Rushing up the history: longest task',
};

/** The value at a share of the sorted list: 0.5 gives the median. */
const at = (share: number, list: readonly number[]) =>
  [...list].sort((a, b) => a - b)[Math.round((list.length - 1) * share)]!;

const before = process.argv[2];
const sides = await Promise.all([
  Visits.start(BUILD),
  before === undefined ? Visits.start(BUILD, true) : Visits.start(before),
]);
try {
  const pairs: [now: Times, other: Times][] = [];
  for (let pair = 0; pair <= PAIRS; pair += 1) {
    const first = pair % 2; // the first visit of a pair is slower
    const one = await sides[first]!.visit();
    const two = await sides[1 - first]!.visit();
    if (pair > 0) pairs.push(first === 0 ? [one, two] : [two, one]); // the first pair has no caches
  }
  const other = before === undefined ? 'bare page' : 'before';
  console.log(`${''.padEnd(40)}${'now'.padStart(9)}${other.padStart(12)}    now / ${other}`);
  for (const [key, name] of Object.entries(FIGURES) as [keyof Times, string][]) {
    const ms = (side: 0 | 1) =>
      at(
        0.5,
        pairs.map((pair) => pair[side][key]),
      ).toFixed(0);
    const ratios = pairs.map(([a, b]) => a[key] / b[key]);
    const [low, middle, high] = [0.25, 0.5, 0.75].map((share) => at(share, ratios).toFixed(2));
    console.log(
      `${name.padEnd(40)}${ms(0).padStart(6)} ms${ms(1).padStart(9)} ms    ${middle}  (half of the pairs: ${low} to ${high})`,
    );
  }
  const files = await sides[0].firstFiles();
  const kilobytes = (names: string[]) =>
    names.reduce((sum, name) => sum + gzipSync(fs.readFileSync(BUILD + name)).length, 0) / 1024;
  const code = kilobytes(files.filter((name) => name.endsWith('.js')));
  console.log(
    `First download: ${code.toFixed(0)} KB of code, ${kilobytes(files).toFixed(0)} KB in all`,
  );
} finally {
  await Promise.all(sides.map((side) => side.close()));
}
