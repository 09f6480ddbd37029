/*
 * Runs the academy pages in a browser against a local server, first as an owner and then as a
 * student. The owner's tests lose or hold back answers while things are being created, then
 * compare the page with the server's world, to see that a repeated attempt makes nothing twice.
 * The student's test changes a ban on the server while the page is open, so that the page has to
 * learn of it from the answer to its own call.
 */
import { addAcademy } from '../../../server/api/academy';
import type { LocalServer } from '../../../server/index';
import { expect, loseOneAnswer, test } from '../app.mts';
import { button, en, leaveUnclear } from '../conversation.mts';

/** An academy of Ann's with one group. */
function found(server: LocalServer) {
  const academy = addAcademy(
    server.world,
    server.user('ann'),
    { name: 'Harbour Academy', handle: 'harbour' },
    'Captain Ann',
  );
  // The academy's id ties the group to it, which is how the group comes to be on the academy's
  // page.
  server.chat('sailing', { title: 'Sailing', academy: academy.id });
  return academy;
}

test.describe('the owner', () => {
  test.use({ user: 'ann' });

  test('an academy is created once, whatever answers get lost, and can be managed at once', async ({
    page,
    server,
    open,
  }) => {
    await open('/academy/new');
    await page.getByLabel(en['academy.academyNameNew']).fill('Harbour Academy');
    const handle = page.getByLabel(en['academy.handleForSearchAndLinksNew']);
    // Typed key by key, so the field cleans its text as it grows: capitals become small, and
    // spaces, Arabic letters and the exclamation mark are dropped.
    await handle.pressSequentially('Harbour أكاديمية Academy!');
    await expect(handle).toHaveValue('harbouracademy');
    // The server does create the academy, and only the answer is lost. The page must find out that
    // it exists instead of creating another, hence the size of 1 below.
    await loseOneAnswer(page, '**/academies');
    await button(page, en['academy.createAcademyNew']).click();
    await page.waitForURL('**/academy/manage/*');
    expect(server.world.academies.size).toBe(1);
    await expect(page.getByRole('heading', { name: 'Harbour Academy' })).toBeVisible();

    await button(page, en['academy.manage.newCourseId']).click();
    await page.getByLabel(en['academy.manage.courseNameId']).fill('Knots');
    await loseOneAnswer(page, '**/courses');
    await button(page, en['academy.manage.addId']).click();
    // Exactly one heading: a course created again after the lost answer would show up as a second.
    await expect(page.getByRole('heading', { name: 'Knots' })).toHaveCount(1);

    await button(page, en['academy.manage.newInstructorId']).click();
    await page.getByLabel(en['academy.manage.instructorsEmailAddressId']).fill('bob@kelvor.test');
    const name = page.getByLabel(en['admin.provider.nameId'], { exact: true });
    const add = button(page, en['academy.manage.addInstructorId']);
    // This name goes out with the attempt whose result stays unclear. It is corrected before the
    // second attempt, and the page must then show the corrected one.
    await name.fill('Coach Bo');
    await page.getByRole('checkbox', { name: 'Knots' }).click();
    await leaveUnclear(page, server, '**/staff', 'GET /academies/:id/staff', add);
    await name.fill('Coach Bob');
    await add.click();
    await expect(page.getByText(`${en['academy.manage.instructorsId']} Coach Bob`)).toBeVisible();

    // Correcting the address adds no second instructor.
    await button(page, en['academy.manage.newInstructorId']).click();
    const address = page.getByLabel(en['academy.manage.instructorsEmailAddressId']);
    // The first attempt carries kat, the corrected one cat. The page reports that the first was
    // done before, so kat stays on the list and cat is not added.
    await address.fill('kat@kelvor.test');
    await name.fill('Coach Cat');
    await leaveUnclear(page, server, '**/staff', 'GET /academies/:id/staff', add);
    await address.fill('cat@kelvor.test');
    await add.click();
    await expect(page.getByText(en['api.done_before']).first()).toBeVisible();
    const { staff } = [...server.world.academies.values()][0]!;
    // The first entry is left out, as neither of the two attempts added it.
    expect(staff.map(({ email }) => email).slice(1)).toEqual([
      'bob@kelvor.test',
      'kat@kelvor.test',
    ]);
  });

  test('a new academy opens even if the account can’t be reloaded', async ({
    page,
    server,
    open,
  }) => {
    await open('/academy/new');
    await page.getByLabel(en['academy.academyNameNew']).fill('Harbour Academy');
    await page.getByLabel(en['academy.handleForSearchAndLinksNew']).fill('harbour');
    // The order matters: the account's call starts to fail only once the creation has reached the
    // server. The page has loaded normally by then, and just the reload that follows the creation
    // is hit.
    const held = server.hold('POST /academies');
    await button(page, en['academy.createAcademyNew']).click();
    await held.arrived;
    server.refuse('GET /me', 500, 'server_error');
    held.release();
    await page.waitForURL('**/academy/manage/*');
    await expect(page.getByRole('heading', { name: 'Harbour Academy' })).toBeVisible();
  });
});

test.describe('a student', () => {
  test.use({ user: 'bob' });

  test('joins an open group from the academy; a ban is reported as a ban', async ({
    page,
    server,
    open,
  }) => {
    found(server);
    await open('/academy/harbour');
    const join = button(page, en['explore.joinExplore']);
    await expect(join).toBeVisible();
    // The ban comes after the page has offered to join, so only the click can reveal it.
    server.chat('sailing').banned.add(server.user('bob').id);
    await join.click();
    const banned = page.getByText(en['academy.youreBannedFromThisGroupHandle']);
    await expect(banned.first()).toBeVisible();
    await expect(join).toBeHidden();

    // The page is opened again because it has taken the join button away.
    server.chat('sailing').banned.clear();
    await open('/academy/harbour');
    await join.click();
    await page.waitForURL('**/chat/sailing');
    await button(page, en['common.back']).click();
    // Back on the academy's page, the group must now be offered for opening instead of joining.
    await expect(button(page, en['academy.openChatHandle'])).toBeVisible();
  });
});
