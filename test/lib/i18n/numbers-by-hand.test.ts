/**
 * Numbers and dates that a view puts into words by itself read as English in every language: "80%", "1.5", "12-04".
 * `percentage`, `formatNumber`, `dateTime` and their neighbours in `src/i18n` know better.
 */
import fs from 'node:fs';
import path from 'node:path';

const FORMATTERS = /\.toLocale(Date|Time)?String\(|\bIntl\.(Number|DateTime)Format\([^)]/g;
/** Lengths in styles are no words. */
const PERCENTAGES = /(?<!\b(width|height|top|left|start):\s*)`[^`\n]*\}%[^`\n]*`/g;
const DECIMALS = /\.toFixed\(/g;

/** These write no words: a price to be copied, and what somebody would type. */
const MAY_WRITE_DECIMALS = [
  'lib/signal/compute.ts',
  'lib/signal/labels.ts',
  'console/pricing/form.ts',
];

const sources = ['src/ui', 'src/lib'].flatMap((folder) =>
  fs
    .readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file))
    .map((file) => path.posix.join(folder, file.replaceAll(path.sep, '/'))),
);

test('all numbers and dates that are read come from src/i18n', () => {
  const found = sources.flatMap((file) => {
    const source = fs.readFileSync(file, 'utf8');
    const patterns = [FORMATTERS, PERCENTAGES];
    if (!MAY_WRITE_DECIMALS.some((one) => file.endsWith(one))) patterns.push(DECIMALS);
    return patterns.flatMap((one) => source.match(one) ?? []).map((text) => `${file}: ${text}`);
  });
  expect(found).toEqual([]);
});
