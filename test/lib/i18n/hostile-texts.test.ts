/**
 * One message must not freeze the chats of everyone who gets it. Each function that reads people's
 * texts gets texts made to keep it busy. 32 times the length may take some 32 times as long;
 * quadratic time would take 1024 times, a difference that no busy machine hides.
 */
import { localizePreview } from '@/i18n/server';
import { avatarInitials, normalizeCommunitySearch } from '@/i18n/text';
import { mentionsMe } from '@/lib/store/chats/mentions-me';
import { previewOf } from '@/ui/chat-row/listed-chat';
import { LONGEST_TEXT } from '@/ui/chat/composer/rules';
import { shortenTitle } from '@/ui/kit/text/shorten-title';
import { describeText } from '@/ui/kit/text/text-analysis';
import { firstUrl, textRuns } from '@/ui/message/text-links';

const REPEATED = [
  '\u2066',
  '\u2066a',
  '\u0301',
  ' ',
  '\n',
  '.',
  '-',
  '@',
  'a',
  'a@',
  'a.',
  '1',
  `${'0'.repeat(63)}.`,
  '+1 ',
  'www.',
  'https://',
  'ا',
  'ا\u064e',
  '😂',
];
/** The text around the repeated part makes functions look closer. */
const textOf = (repeated: string, length: number) =>
  `@ann ا ${repeated.repeat(Math.ceil(length / repeated.length)).slice(0, length)} .x!`;

const GROWTH = 32;
const TOO_MUCH = 200;
/** Shorter times are noise. */
const LEAST_MS = 0.1;

/** CPU time, so that other work of the machine doesn't count. */
function time(read: (text: string) => unknown, text: string): number {
  const start = process.cpuUsage();
  read(text);
  const { user, system } = process.cpuUsage(start);
  return Math.max(LEAST_MS, (user + system) / 1_000);
}

test.each<[string, (text: string) => unknown]>([
  ['laying out', (text) => describeText(text, 'regular', true, true, true, undefined, false)],
  ['finding links and names', textRuns],
  ['finding the first link', firstUrl],
  ['finding a mention', (text) => mentionsMe({ kind: 'text', text, sender: ANN }, BOB)],
  ['previewing', (text) => previewOf({ last_text: text } as Parameters<typeof previewOf>[0])],
  ['translating', localizePreview],
  ['shortening', (text) => shortenTitle(text + text, [text + text.slice(0, 8)])],
  ['searching', normalizeCommunitySearch],
  ['taking initials', avatarInitials],
])('the time for %s grows no faster than the text', (_, read) => {
  const isSlow = (repeated: string) => {
    const text = textOf(repeated, LONGEST_TEXT);
    const short = Math.min(...[1, 2, 3, 4].map(() => time(read, text)));
    return time(read, textOf(repeated, GROWTH * LONGEST_TEXT)) > TOO_MUCH * short;
  };
  // Garbage collection may slow down one run, but not all three.
  const slow = REPEATED.filter((repeated) => [1, 2, 3].every(() => isSlow(repeated)));
  expect(slow).toEqual([]);
});

const ANN = { id: 'ann', name: 'Ann', title: '', role: 'member' } as const;
const BOB = { id: 'bob', username: 'bobby' };
