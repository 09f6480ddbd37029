/*
 * Goes through the security pages of a course: its students' devices, the protection rules, the
 * log and the tracking of device changes. The setup switches on the device features and gives bob
 * two phones before a page is opened. Tests then either press buttons and answer the dialogs
 * through confirm, or write events and locks on the server and wait for the page to show them.
 * Refused calls check that a failure leaves the saved state on display.
 */
import type { Page } from '@playwright/test';
import {
  cooldownsOf,
  furtherDevicesOf,
  noteEvent,
  linkCodeLocksOf,
} from '../../../server/api/security.ts';
import { protectionOf } from '../../../server/protection.ts';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

const ADDRESS = '/chat/security/course';
const CHANGE = 'POST /chats/:id/security/students/:uid';
const FAILED = 'Something went wrong. Try again';
const POLICY = 'PATCH /chats/:id/protection';

test.beforeEach(({ server }) => {
  server.world.features.device_enforcement = true;
  // The protection policy depends on these controls; a test below clears them to see its tab
  // disappear.
  server.world.deviceControls = { platforms: true, capture: true, limits: true };
  server.chat('course', { title: 'Course' });
  server.join('course', 'ann', { role: 'owner' });
  server.join('course', 'bob');
  const at = { city: 'Oslo', country: 'NO', last_seen: server.world.now(), active: true };
  // Both devices are of the class mobile, and their order matters: the first test expects Pixel 8
  // to be listed and Old Pixel not.
  furtherDevicesOf(server.world).set('u_bob', [
    { device_class: 'mobile', device: 'Pixel 8', platform: 'android', session_id: 's1', ...at },
    { device_class: 'mobile', device: 'Old Pixel', platform: 'android', session_id: 's2', ...at },
  ]);
});

/**
 * Checks that the open dialog speaks of the right person or device, then presses the button called
 * title until the dialog is gone. Callers can go on at once, as it is closed on return.
 */
async function confirm(page: Page, title: string, about: string) {
  const dialog = page.getByRole('dialog');
  await expect(dialog).toContainText(about);
  // A dialog right after another one ignores answers until it can have been read.
  await expect(async () => {
    // An earlier press may have closed the dialog after its own check ran out of time, so a
    // further try presses only if it is still there.
    if (await dialog.isVisible())
      await dialog.getByRole('button', { name: title }).click({ timeout: 500 });
    await expect(dialog).toBeHidden({ timeout: 500 });
  }).toPass();
}

test('a student’s device can be shut out and let in again, and the student banned and unbanned', async ({
  page,
  server,
  open,
}) => {
  await open(ADDRESS);
  const press = (name: string) => page.getByRole('button', { name }).click();
  await expect(page.getByText('Pixel 8 · Android · Oslo, Norway')).toBeVisible();
  await expect(page.getByText('Old Pixel')).toBeHidden();
  await expect(page.getByText('No device registered')).toHaveCount(2);

  await press('Revoke device access: Pixel 8');
  await confirm(page, 'Revoke device access', 'Bob · Pixel 8');
  await expect(page.getByRole('button', { name: 'Restore device access: Pixel 8' })).toBeVisible();
  // s1 is the session of Pixel 8. The other phone, s2, must not be shut out with it.
  expect([...protectionOf(server.world, server.chat('course')).excluded]).toEqual(['s1']);

  // Every attempt fails until lift is called. The ban is then tried again from the start, which
  // requires that bob is still listed after the failure.
  const lift = server.refuse(CHANGE, 500, 'server_error', { times: Infinity });
  await press('Ban student: Bob');
  await confirm(page, 'Ban student', 'Bob');
  await expect(page.getByText(FAILED).first()).toBeVisible();
  lift();
  await press('Ban student: Bob');
  await confirm(page, 'Ban student', 'Bob');
  await press('Lift student ban: Bob');
  await confirm(page, 'Lift student ban', 'Bob');
  // Lifting the ban doesn't make bob a student again, so the list stays empty.
  await expect(page.getByText('There are no students in this group.')).toBeVisible();

  await page.getByRole('radio', { name: 'Security log' }).click();
  await expect(page.getByText('Student ban lifted')).toBeVisible();
  await expect(page.getByText('Device access revoked')).toBeVisible();
});

test('a protection rule shows the saved value, and disappears with the right to set it', async ({
  page,
  server,
  open,
}) => {
  await open(ADDRESS);
  await page.getByRole('radio', { name: 'Protection policy' }).click();
  const capture = page.getByRole('switch', { name: /^Protect against screen recording/ });
  const reaction = page.getByRole('radio', { name: /^Notify the instructor/ });
  // Only the first change is refused. The switch has to go back to off, and the choice of a
  // reaction, which appears with the switch on, must stay hidden.
  server.refuse(POLICY, 400, 'refused');
  await capture.click();
  await expect(page.getByText(FAILED).first()).toBeVisible();
  await expect(capture).not.toBeChecked();
  await expect(reaction).toBeHidden();

  await capture.click();
  await reaction.click();
  await expect(reaction).toBeChecked();
  // The reaction chosen by its label, "Notify the instructor", is stored as report_lock.
  expect(protectionOf(server.world, server.chat('course')).policy).toMatchObject({
    protect_capture: true,
    capture_action: 'report_lock',
  });

  server.world.deviceControls = {};
  // The controls were cleared directly on the server, so an event to ann's account is sent to make
  // the open page notice. It must fall back to the list of devices.
  server.world.hub.toAccount('u_ann', { type: 'joined' });
  await expect(page.getByText('Pixel 8 · Android · Oslo, Norway')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'Protection policy' })).toBeHidden();
});

test('a screen recorder shows at once, and a failed load isn’t shown as empty', async ({
  page,
  server,
  open,
}) => {
  server.refuse('GET /chats/:id/security', 500, 'server_error');
  await open(ADDRESS);
  await expect(page.getByText('This page couldn’t be loaded.')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('radio', { name: 'Security log' }).click();
  // Only now, after a load that succeeded, may the page say that there are no events.
  await expect(page.getByText('No security events have been recorded.')).toBeVisible();

  const loads = () => server.seen('GET /chats/:id/security').length;
  const before = loads();
  server.join('elsewhere', 'ann', { role: 'owner' });
  // Ann owns this other community too, but its event must not make the page of the course load
  // again. If it did, the count below would be before + 2.
  noteEvent(server.world, server.chat('elsewhere'), 'u_bob', { kind: 'capture' });
  const found = { kind: 'capture', program: 'Catcher', action: 'report_lock' } as const;
  noteEvent(server.world, server.chat('course'), 'u_bob', found);
  await expect(page.getByText(/^Catcher · Notify the instructor/)).toBeVisible();
  expect(loads()).toBe(before + 1);
});

test('more students load below the others, without duplicates', async ({ page, server, open }) => {
  for (let i = 1; i <= 25; i += 1) server.join('course', `student${i}`);
  await open(ADDRESS);
  const more = page.getByRole('button', { name: 'Show more' });
  // The list can grow while it is scrolled, so the scroll repeats until the button is in view.
  await expect(async () => {
    await page.mouse.move(200, 500);
    await page.mouse.wheel(0, 20_000);
    await expect(more).toBeInViewport({ timeout: 500 });
  }).toPass();
  // All others move up, so the next page begins one student later.
  server.chat('course').members.delete('u_bob');
  await more.click();
  // One press is enough to reach the end of the list, so the button must go.
  await expect(more).toBeHidden();
  await expect(async () => {
    await page.mouse.wheel(0, 20_000);
    // The text may match only one element, so the test fails if Student25 is missing and also if
    // it is listed twice.
    await expect(page.getByText('Student25')).toBeInViewport({ timeout: 500 });
  }).toPass();
});

test('the staff can read the log of all communities and lift the locks of an account', async ({
  page,
  server,
  open,
}) => {
  server.user('ann', { platformAdmin: true });
  noteEvent(server.world, server.chat('course'), 'u_bob', { kind: 'switch', from: 'A', to: 'B' });
  // The list of locks is refused once, and the log must show all the same.
  server.refuse('GET /admin/device-link-locks', 404, 'not_found');
  await open('/chat/security/__platform__');
  await expect(page.getByText('Bob · Course')).toBeVisible();
  await expect(page.getByText('A · B')).toBeVisible();

  // Both locks end in the future, so they are still in force when the page is opened for the
  // second time.
  const until = server.world.now() + 3_600_000;
  linkCodeLocksOf(server.world).set('u_bob', until);
  cooldownsOf(server.world).set('u_bob', until);
  await open('/chat/security/__platform__');
  for (const deed of ['Unlock link code attempts', 'Lift device cooldown']) {
    await page
      .getByRole('button', { name: `${deed}: Bob` })
      .first()
      .click();
    await confirm(page, deed, 'Bob');
    // The button has to disappear without a reload once its lock is lifted.
    await expect(page.getByRole('button', { name: `${deed}: Bob` })).toHaveCount(0);
  }
  // Lifting a lock is itself an event, so it has to appear in the log above.
  await expect(page.getByText('Device cooldown lifted')).toBeVisible();
});

test('the switch for tracking device changes returns when saving fails', async ({
  page,
  server,
  open,
}) => {
  noteEvent(server.world, server.chat('course'), 'u_bob', { kind: 'switch', to: 'B' });
  await open('/chat/devices/course');
  const watch = page.getByRole('switch', { name: /^Turn on tracking/ });
  // The first attempt to save is refused and the switch must show off again. The second one goes
  // through, and only then is bob listed with his address.
  server.refuse('PUT /chats/:id/device-watch', 400, 'refused');
  await watch.click();
  await expect(page.getByText(FAILED).first()).toBeVisible();
  await expect(watch).not.toBeChecked();
  await watch.click();
  await expect(page.getByText('bob@kelvor.test')).toBeVisible();
  await expect(watch).toBeChecked();
});
