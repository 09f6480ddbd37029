/**
 * Numbers and dates that a view formats by itself look English in every language: "80%", "1.5",
 * "12-04". Use `percentage`, `formatNumber`, `dateTime` and their neighbours in `src/i18n` instead.
 */
import fs from 'node:fs';
import path from 'node:path';

const FORMATTERS = /\.toLocale(Date|Time)?String\(|\bIntl\.(Number|DateTime)Format\([^)]/g;
/** Skips lengths in styles. */
const PERCENTAGES = /(?<!\b(width|height|top|left|start):\s*)`[^`\n]*\}%[^`\n]*`/g;
const DECIMALS = /\.toFixed\(/g;

/** These write no texts, but prices to copy and values for input fields. */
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

test('the interface formats numbers and dates only through src/i18n', () => {
  const found = sources.flatMap((file) => {
    const source = fs.readFileSync(file, 'utf8');
    const patterns = [FORMATTERS, PERCENTAGES];
    if (!MAY_WRITE_DECIMALS.some((one) => file.endsWith(one))) patterns.push(DECIMALS);
    return patterns.flatMap((one) => source.match(one) ?? []).map((text) => `${file}: ${text}`);
  });
  expect(found).toEqual([]);
});
