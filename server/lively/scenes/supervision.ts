/*
 * Gives c_course a history of device use that agrees with itself: the devices of three students,
 * the flags and locks that apply now, the events behind them, and the team's activity log. The
 * same phones and ages appear in several of these places, so a change in one usually needs the
 * same change in the others. The course and its members must exist first.
 */
import type { StudentDeviceRecord } from '../../../src/lib/records';
import { logged } from '../../api/log';
import { cooldownsOf, furtherDevicesOf, noteEvent, linkCodeLocksOf } from '../../api/security';
import { protectionOf } from '../../protection';
import type { World } from '../../world';
import { DAY, HOUR, MINUTE } from '../scenery';

/** What a course's team sees of its students' devices, and the latest events there. */
export function supervision(world: World) {
  const course = world.chats.get('c_course')!;
  const now = world.now();
  devices(world);

  const protection = protectionOf(world, course);
  protection.isWatched = true;
  // Merges into the existing policy, so its other settings stay as they were.
  Object.assign(protection.policy, { protect_download: true, protect_capture: true });
  // Both fields have their event below: the switch of two days ago and the capture of three hours
  // ago, whose action is `report_lock`.
  protection.flags.set('u_yousef', { recent_switch: true, locked_at: now - 3 * HOUR });
  protection.flags.set('u_huda', { recent_concurrency: true });
  // This map and the next hold the time at which the restriction ends, so the values lie in the
  // future.
  linkCodeLocksOf(world).set('u_noor', now + 5 * HOUR);
  cooldownsOf(world).set('u_yousef', now + 6 * DAY);

  const ago = (time: number) => ({ at: now - time });
  const riyadh = { platform: 'android', city: 'Riyadh', country: 'SA' };
  noteEvent(world, course, 'u_salma', {
    ...ago(6 * DAY),
    kind: 'device_change',
    device_class: 'desktop',
    details: { reason: 'انكسرت شاشة الحاسوب' },
  });
  noteEvent(world, course, 'u_huda', {
    ...ago(5 * DAY),
    kind: 'device_link',
    to: 'Windows 11',
    platform: 'windows',
    action: 'approved',
    details: { public_network: 'match' },
  });
  // The names must match the phones listed for u_yousef in `devices`, where the new one is active
  // and the old one was last seen two days ago.
  const [old, fresh] = ['Galaxy A15', 'Redmi Note 13'];
  const change = { kind: 'switch', from: old, to: fresh, ...riyadh } as const;
  noteEvent(world, course, 'u_yousef', { ...change, ...ago(2 * DAY) });
  // The same two phones the other way round: 22 hours after the switch, going back is blocked.
  const back = { kind: 'blocked', from: fresh, to: old, ...riyadh } as const;
  noteEvent(world, course, 'u_yousef', { ...back, ...ago(26 * HOUR) });
  // Backs the `recent_concurrency` flag: the same lesson plays on two devices, one in Doha and one
  // in Amman.
  noteEvent(world, course, 'u_huda', {
    ...ago(20 * HOUR),
    kind: 'concurrent_playback',
    from: 'iPhone 14',
    to: 'Windows 11',
    platform: 'windows',
    city: 'Doha',
    country: 'QA',
    details: {
      same_lesson: true,
      different_location: true,
      lesson_title: 'قراءة الشموع',
      other_lesson_title: 'قراءة الشموع',
      other_city: 'Amman',
      other_country: 'JO',
    },
  });
  // The event that goes with the link code lock set for u_noor above.
  noteEvent(world, course, 'u_noor', { ...ago(5 * HOUR), kind: 'device_link_limit' });
  noteEvent(world, course, 'u_yousef', {
    ...ago(3 * HOUR),
    kind: 'capture',
    program: 'ScreenCatcher',
    action: 'report_lock',
    to: 'Windows 11',
    platform: 'windows',
  });

  const [layla, omar, sam] = ['u_layla', 'u_omar', 'u_sam'].map((id) => course.members.get(id)!);
  logged(world, course, layla!, 'settings', {
    ...ago(50 * HOUR),
    detail: { slow_mode: 30, filters: true },
  });
  logged(world, course, omar!, 'room_start', ago(49 * HOUR));
  const text = 'Anyone selling last year’s notes? Write me.';
  // The entry carries the text itself, so the log can show what was deleted.
  logged(world, course, omar!, 'delete', {
    ...ago(28 * HOUR),
    target: sam,
    detail: { seq: 12, kind: 'text', text },
  });
  logged(world, course, layla!, 'mute', { ...ago(27 * HOUR), target: sam });
  // Smaller ages are later: the message is deleted 28 hours ago, its writer muted at 27 and
  // unmuted at 26.
  logged(world, course, layla!, 'unmute', { ...ago(26 * HOUR), target: sam });
  logged(world, course, omar!, 'edit', {
    ...ago(4 * HOUR),
    detail: {
      seq: 170,
      before: 'اللقاء الساعة السابعة',
      after: 'اللقاء الساعة الثامنة مساءً بتوقيت الرياض',
    },
  });
  // Pins the message whose edit is logged above, so both entries need the same `seq`.
  logged(world, course, layla!, 'pin', { ...ago(40 * MINUTE), detail: { seq: 170 } });
}

function devices(world: World) {
  // By default a phone in Riyadh, active and seen 20 minutes ago; `more` is spread last and
  // replaces whatever differs.
  const device = (
    id: string,
    name: string,
    platform: string,
    more: Partial<StudentDeviceRecord> = {},
  ) => ({
    device_class: 'mobile' as const,
    device: name,
    platform,
    city: 'Riyadh',
    country: 'SA',
    last_seen: world.now() - 20 * MINUTE,
    active: true,
    session_id: id,
    ...more,
  });
  // Shared by both computers. It leaves `active` alone, so they stay active although last seen
  // three days ago.
  const computer = { device_class: 'desktop', last_seen: world.now() - 3 * DAY } as const;
  const all = furtherDevicesOf(world);
  all.set('u_yousef', [
    device('dev_1', 'Redmi Note 13', 'android'),
    device('dev_2', 'Galaxy A15', 'android', { active: false, last_seen: world.now() - 2 * DAY }),
    device('dev_3', 'Windows 11', 'windows', computer),
  ]);
  all.set('u_huda', [
    device('dev_4', 'iPhone 14', 'ios', { city: 'Doha', country: 'QA' }),
    device('dev_5', 'Windows 11', 'windows', { ...computer, city: 'Doha', country: 'QA' }),
    device('dev_6', 'Samsung QN90', 'tizen', { device_class: 'tv', city: 'Doha', country: 'QA' }),
  ]);
  all.set('u_noor', [device('dev_7', 'Pixel 8a', 'android', { city: '', country: 'JO' })]);
}
