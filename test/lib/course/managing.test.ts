/*
 * Checks how pasted lesson links become rows and which video qualities can be chosen. `linkRows`
 * reads the text and marks the lines with errors, then `withAnswers` hands the server's answers,
 * in order, to the rows without one. The quality helpers are separate and work on plain numbers
 * and lists.
 */
import { linkRow, linkRows, withAnswers } from '@/ui/course/links/link-rows';
import {
  estimateBytes,
  fittingQualities,
  gbText,
  isOffered,
  toggledQuality,
} from '@/ui/course/manage/qualities';

// The first white space ends the link and the first bar ends the title; later bars stay in the
// description. A title of 120 characters passes, one of 121 doesn't.
test.each([
  ['https://a.test/1.mp4 Knots', ['https://a.test/1.mp4', 'Knots', ''], ''],
  [
    'https://a.test/1.mp4\t Knots | Part 1 | notes ',
    ['https://a.test/1.mp4', 'Knots', 'Part 1 | notes'],
    '',
  ],
  ['https://a.test/1.mp4', ['', '', ''], 'Enter a lesson title'],
  ['https://a.test/1.mp4 | notes', ['https://a.test/1.mp4', '', 'notes'], 'Enter a lesson title'],
  [`x ${'t'.repeat(120)}`, ['x', 't'.repeat(120), ''], ''],
  [
    `x ${'t'.repeat(121)}`,
    ['x', 't'.repeat(121), ''],
    'Titles can have up to 120 characters and descriptions up to 3,000.',
  ],
])('reads the pasted line %j', (text, [source_url, title, about], error) => {
  const lesson = { source_url, title, about, section: 'Basics' };
  expect(linkRows(text, ' Basics ')).toEqual([{ line: 1, lesson, error: error || undefined }]);
});

test('blank lines count as lines but give no lessons; answers belong to the valid lines', () => {
  const rows = linkRows('a Anchors\r\n\r\nb\nc Compass\n \nd Depth', '');
  expect(rows.map(({ line }) => line)).toEqual([1, 3, 4, 6]);
  const told = withAnswers(rows, [{ source: 'vimeo' }, { error: null }]);
  expect(told.map(({ error, platform }) => error ?? platform)).toEqual([
    'Vimeo',
    'Enter a lesson title',
    'Enter a direct HTTPS MP4 or HLS link, or a valid YouTube or Vimeo video link.',
    'Enter a direct HTTPS MP4 or HLS link, or a valid YouTube or Vimeo video link.',
  ]);
  const nothing = { source_url: ' ', title: ' ', about: '', section: '' };
  expect(linkRow(1, nothing).error).toBe('Enter a lesson title');
});

test('the size of a converted video is estimated before its upload', () => {
  expect(estimateBytes(['720', '360'], 3600)).toBe(1_526_400_000);
  expect(gbText(1_526_400_000)).toBe('1.42 GB');
  // Anything below 1 GB is shown in MB, at least 1, so one byte less than a GB reads as 1,024 MB.
  expect([0, 1_073_741_823].map(gbText)).toEqual(['1 MB', '1,024 MB']);
});

test('qualities don’t exceed the video’s, and one always stays selected', () => {
  // A video up to 8 pixels short of a quality still gets it: 1072 passes for 1080.
  expect([1072, 1071].map((side) => isOffered('1080', side))).toEqual([true, false]);
  expect(fittingQualities(['1080', '720', '360'], 720)).toEqual(['720', '360']);
  // When nothing fits, the lowest quality is chosen, so the list is never empty.
  expect(fittingQualities(['720'], 300)).toEqual(['360']);
  expect(toggledQuality(['720'], '720')).toEqual(['720']);
  expect(toggledQuality(['720'], '480')).toEqual(['720', '480']);
});
