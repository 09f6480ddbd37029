/*
 * Checks how a community's statistics become the words and figures on its insights page.
 * `insights` supplies a quiet community, and each test overrides the counts it is about. The
 * expected lists are compared in full, so they also fix the order of the lines and which ones are
 * left out.
 */
import type { InsightsRecord } from '@/lib/records';
import {
  contentTypes,
  courseLine,
  figuresOf,
  messageTitle,
  peakHour,
} from '@/ui/community/insights/figures';

const insights = (
  members: Partial<InsightsRecord['members']>,
  messages: Partial<InsightsRecord['messages']> = {},
): InsightsRecord => ({
  members: { total: 5, joins: 0, leaves: 0, ...members },
  messages: { total: 0, per_day: 0, kinds: {}, ...messages },
  online_now: 1,
  series: [],
  hours: [],
  top_senders: [],
  top_messages: [],
});

test('growth is shown with its sign, requests and bot replies only if there are any', () => {
  const lines = (given: InsightsRecord) => figuresOf(given).map(({ value, line }) => [value, line]);
  // An `active_week` of null drops the line under the number online, whereas 0 below is a real
  // figure and is shown.
  expect(lines(insights({ active_week: null }))).toEqual([
    [5, '+0 over this period'],
    [0, 'Left: 0'],
    [0, '0 per day'],
    [1, undefined],
  ]);
  const busy = insights({ leaves: 3, active_week: 0, pending_requests: 2 }, { bot_replies: 1200 });
  expect(lines(busy)).toEqual([
    [5, '-3 over this period'],
    [0, 'Left: 3'],
    [0, '0 per day'],
    [1, '0 active this week'],
    [2, 'Tap community information'],
    [1200, undefined],
  ]);
  // Growth is joins minus leaves: 5221 - 1004 = 4217, grouped by thousands like the other numbers.
  const large = insights({ joins: 5221, leaves: 1004, active_week: 3800 }, { per_day: 1250 });
  expect(lines(large).map(([, line]) => line)).toEqual([
    '+4,217 over this period',
    'Left: 1,004',
    '1,250 per day',
    '3,800 active this week',
  ]);
});

test('the peak is the earliest of the busiest hours, or none without messages', () => {
  // Hours 1 and 3 tie with 4 messages each, and the earlier one wins.
  expect(peakHour([0, 4, 1, 4])).toBe(1);
  expect(peakHour([0, 0, 0])).toBeNull();
});

test('message kinds are sorted by count; unknown kinds keep the server’s name', () => {
  const kinds = { promo: 1, text: 6, image: 1 };
  // A share is the count divided by the total, so 6 of 8 gives 0.75. Promo and image tie and keep
  // the order in which they arrived.
  expect(contentTypes({ total: 8, per_day: 1, kinds })).toEqual([
    { kind: 'text', label: 'Text', count: 6, share: 0.75 },
    { kind: 'promo', label: 'promo', count: 1, share: 0.125 },
    { kind: 'image', label: 'Photos', count: 1, share: 0.125 },
  ]);
  const message = { seq: 1, text: '', sender: 'Ann', reactions: 1 };
  expect(messageTitle({ ...message, kind: 'voice' })).toBe('Audio');
  // Unlike in the list of kinds, the server's name isn't shown here: a message of an unknown kind
  // gets a general title.
  expect(messageTitle({ ...message, kind: 'promo' })).toBe('Message');
});

test('a course watched for less than a minute says so', () => {
  expect(courseLine({ viewers: 1, completed_lessons: 0, watch_minutes: 0 })).toBe(
    'Viewers: 1 student · Completed: 0 lessons · Less than a minute watched',
  );
});
