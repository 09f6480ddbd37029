/*
 * Checks the way between the mute settings stored with a chat and the form that changes them.
 * presentChoice fills the form from the chat, choicePatch turns the form into the fields to save,
 * and muteStatus words the settings for the reader. The date functions stand between a moment and
 * the two texts typed for it. The cases share one fixed "now", so none depends on the real clock.
 */
import { localDateInput, parseLocalDate } from '@/i18n/local-date-input';
import type { ChatRecord } from '@/lib/records';
import { choicePatch, muteStatus, peopleAvailable, presentChoice } from '@/ui/mute/mute-choice';
import { aChat } from '../../records';

const DAY = 86_400_000;
/**
 * 10 May 2026, 12:30 in local time, as months count from 0. Two cases below need a time zone with
 * European summer time: the hour missing on 29 March, and the 11:30 on 6 March, which is 300 days
 * later but in winter time.
 */
const now = new Date(2026, 4, 10, 12, 30).getTime();
/**
 * A null here means silence without an end.
 */
const mutedUntil = (until: number | null, more: Partial<ChatRecord['mute']> = {}) =>
  aChat({ muted: true, mute: { mode: 'all', until, keep: [], ...more } });

// Arabic digits and outer spaces are accepted, but each part needs its full number of digits. Date
// by itself would turn 29 February 2023 into 1 March, whereas a day or time that doesn't exist has
// to give null here.
test.each([
  ['2026-05-10', '12:30', now],
  ['٢٠٢٦-٠٥-١٠', ' ١٢:٣٠ ', now],
  ['2024-02-29', '00:00', new Date(2024, 1, 29).getTime()],
  ['0099-01-02', '00:00', null], // Date takes years below 100 for 19xx
  ['2023-02-29', '10:00', null],
  ['2026-05-10', '24:00', null],
  ['2026-05-10', '10:60', null],
  ['2026-13-01', '10:00', null],
  ['2026-5-10', '10:00', null],
  ['2026-03-29', '02:30', null], // the night the clocks go forward
  ['', '', null],
])('"%s" "%s" is the moment %s', (date, time, moment) => {
  expect(parseLocalDate(date, time)).toBe(moment);
});

test('a moment is written in the form that is read', () => {
  expect(localDateInput(now)).toEqual({ date: '2026-05-10', time: '12:30' });
  // Without a time, a date means its midnight.
  expect(parseLocalDate('2026-05-10')).toBe(new Date(2026, 4, 10).getTime());
});

// The choices are laid over the form of a chat that isn't muted, so the empty one shows the
// default of an hour. A result of null means that the choice can't be saved; the moment "now"
// itself already counts as past. That differs from notify_only being null, which is a valid patch
// that selects nobody.
test.each<[string, Partial<ReturnType<typeof presentChoice>>, unknown]>([
  ['an hour', {}, { muted: true, mute_mode: 'all', mute_until: now + 3_600_000 }],
  ['no end', { duration: 'forever' }, { muted: true, mute_mode: 'all', mute_until: null }],
  [
    'a date, with exceptions',
    { mode: 'custom', duration: 'date', date: '2026-05-11', time: '12:30', keep: ['replies'] },
    { muted: true, mute_mode: 'custom', mute_until: now + DAY, mute_keep: ['replies'] },
  ],
  ['a date just past', { duration: 'date', date: '2026-05-10', time: '12:30' }, null],
  ['a date a year and a day ahead', { duration: 'date', date: '2027-05-11' }, null],
  ['no date', { duration: 'date', date: 'soon' }, null],
  [
    'some people, whatever the date',
    { mode: 'people', people: ['u_bo'], duration: 'date', date: '' },
    { notify_only: ['u_bo'] },
  ],
  ['nobody in particular', { mode: 'people' }, { notify_only: null }],
])('the mute settings for the choice of %s', (_, choice, patch) => {
  expect(choicePatch({ ...presentChoice(aChat(), now), ...choice }, now)).toEqual(patch);
});

// The text says only as much as needed: the time for today, the day as well for another date, and
// the year too once that differs.
test.each([
  ['not silent', aChat(), null],
  ['silent for good', mutedUntil(null), 'Muted until turned off'],
  ['until this evening', mutedUntil(now + 6 * 3_600_000), 'Muted until 6:30 PM'],
  ['until tomorrow', mutedUntil(now + DAY), 'Muted until May 11, 12:30 PM'],
  ['until next year', mutedUntil(now + 300 * DAY), 'Muted until Mar 6, 2027, 11:30 AM'],
  ['but for some people', aChat({ notify_only: ['u_bo'] }), 'Only from selected people'],
])('the mute status of a chat: %s', (_, chat, text) => {
  // Some versions of Intl put a narrow no-break space before PM, so all white space is made plain
  // before comparing.
  expect(muteStatus(chat, now)?.replace(/\s/g, ' ') ?? null).toBe(text);
});

test('the mute form starts with the current settings', () => {
  // The end of the silence returns as a date and a time, so saving the untouched form would ask
  // for the same moment again.
  expect(presentChoice(mutedUntil(now + DAY, { mode: 'custom', keep: ['mentions'] }), now)).toEqual(
    {
      mode: 'custom',
      duration: 'date',
      date: '2026-05-11',
      time: '12:30',
      keep: ['mentions'],
      people: [],
    },
  );
  expect(presentChoice(mutedUntil(null), now)).toMatchObject({ mode: 'all', duration: 'forever' });
  expect(presentChoice(aChat({ notify_only: ['u_bo'] }), now)).toMatchObject({
    mode: 'people',
    people: ['u_bo'],
  });
});

test.each([
  ['a group', aChat(), true],
  ['a direct chat', aChat({ kind: 'dm' }), false],
  ['a channel of a community', aChat({ parent: { id: 'p', title: 'Club' } }), false],
])('whether %s offers people to choose', (_, chat, has) => expect(peopleAvailable(chat)).toBe(has));
