/*
 * Checks the title and the lines of facts shown for each kind of security event. `event` fills in
 * a device switch by an unnamed user in a course, and each case replaces what differs. Details
 * that are missing must vanish without leaving separators behind.
 */
import type { SecurityEventRecord } from '@/lib/records';
import { eventFacts, eventTitle } from '@/ui/community/security/events';

/**
 * The cast lets cases use kinds and fields that the record's type doesn't know.
 */
const event = (change: object) =>
  ({
    id: '1',
    kind: 'switch',
    user: { id: 'u', name: '', username: '' },
    chat_title: 'Course',
    at: 0,
    ...change,
  }) as SecurityEventRecord;

// Some facts are chosen, not just listed. A blocked attempt names only the device that was
// refused, the same lesson makes the same course redundant, and a lesson without a title falls
// back to its id. 'constructor' is a property that plain objects inherit, so a careless lookup of
// the title would find a function.
test.each<[string, object, string[]]>([
  [
    'Device switched',
    { from: 'A', to: 'B', platform: 'google-tv', city: 'Oslo' },
    ['A · B · Google TV · Oslo'],
  ],
  ['Second device attempt blocked', { kind: 'blocked', from: 'A', to: 'B' }, ['B']],
  [
    'Screen recorder detected',
    { kind: 'capture', program: 'Catcher', action: 'close_app' },
    ['Catcher · Close the app'],
  ],
  [
    'Concurrent playback',
    {
      kind: 'concurrent_playback',
      details: { same_lesson: true, same_course: true, lesson_id: 'l1', other_lesson_title: 'Two' },
    },
    ['Same lesson', 'l1 · Two'],
  ],
  [
    'Device link',
    { kind: 'device_link', action: 'expired', details: { public_network: 'different' } },
    ['The link request was declined. · Public network differed'],
  ],
  [
    'Device change request',
    { kind: 'device_change', device_class: 'tv', details: { reason: 'Broken' } },
    ['TV · Change request under review · Broken'],
  ],
  [
    'Device change request',
    { kind: 'device_change', device_class: 'tv', action: 'approved' },
    ['TV · Approved'],
  ],
  [
    'Link code attempts restricted',
    { kind: 'device_link_limit', action: 'link_code_unlocked' },
    ['Link code attempts reset.'],
  ],
  ['Security log', { kind: 'constructor', platform: 'amiga' }, []],
])('the security event "%s" lists its facts', (title, change, lines) => {
  expect(eventTitle(event(change))).toBe(title);
  // The facts come in groups: each is joined into one line, and groups without content are
  // dropped. The first line reads 'Student' because the user has neither a name nor a username.
  const told = eventFacts(event(change)).map((facts) => facts.filter(Boolean).join(' · '));
  expect(told.filter(Boolean)).toEqual(['Student · Course', ...lines]);
});
