/*
 * Follows people from the welcome screen into the app: by email in two languages, through links
 * opened without a session, and on a computer where a phone approves the sign-in. Labels come from
 * the app's own text modules, so the tests don't depend on their wording. The desktop tests
 * install a mock shell before the app loads; the app polls it for a decision, which the test
 * changes from outside through `window.kelvorDesktop`.
 */
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';

// Loads the app's modules as CommonJS, since Node isn't told that they are ES modules.
const load = createRequire(import.meta.url);
/**
 * The casts bring back the types, which `require` doesn't provide.
 */
const { en } = load('../../../src/i18n/texts/en') as typeof import('../../../src/i18n/texts/en');
const { ar } = load('../../../src/i18n/texts/ar') as typeof import('../../../src/i18n/texts/ar');

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

for (const [language, say] of Object.entries({ en, ar })) {
  test.describe(language, () => {
    test.use({ locale: language, permissions: ['clipboard-read', 'clipboard-write'] });

    test('a new user gets from the welcome screen to the chats', async ({ page, server, open }) => {
      server.user('ann');
      await open();
      await button(page, say['welcome.continueWithEmailWelcome']).click();
      // No field is clicked: the first one of each screen has the focus.
      await expect(page.getByLabel(say['email.whatsYourEmailAddressEmail'])).toBeFocused();
      await page.keyboard.type(`new-${language}@kelvor.test\n`);

      const code = page.getByLabel(say['emailAccounts.codeLabel']);
      await expect(code).toBeFocused();
      const paste = button(page, say['emailAccounts.pasteCode']);
      const place = await paste.boundingBox();
      // No Enter follows: the sixth digit has to submit the code. The field must then be empty and
      // focused for the next attempt.
      await page.keyboard.type('111111');
      await expect(page.getByText(say['api.wrong_code'])).toBeVisible();
      expect(await paste.boundingBox(), 'what is below the code stays where it is').toEqual(place);
      await expect(code).toBeFocused();
      await expect(code).toHaveValue('');
      // Pasting has to find the code within a sentence and turn its Arabic digits ١٢٣٤٥٦ into
      // 123456.
      await page.evaluate(() => navigator.clipboard.writeText('رمزك هو ١٢٣٤٥٦.'));
      await paste.click();

      await expect(page.getByLabel(say['profile.yourNameProfile'])).toBeFocused();
      await page.keyboard.type('ليلى Haddad\n');
      const username = page.getByLabel(say['settings.username']);
      const start = button(page, say['profile.getStartedProfile']);
      await expect(username).toBeFocused();
      await page.keyboard.type('Ann_User');
      await expect(page.getByText(say['common.nameTaken'])).toBeVisible();
      await expect(start).toBeDisabled();
      // Replaces the rejected name, whereas typing would add to it.
      await username.fill(`layla_${language}`);
      await expect(page.getByText(say['common.available'], { exact: true })).toBeVisible();
      await username.press('Enter');
      await page.waitForURL('**/chats');
      await expect(
        page.getByText(say['chats.youHaventJoinedAnyCommunitiesYetChats']),
      ).toBeVisible();
    });
  });
}

test('a link fills in the email address, but sends no code', async ({ page, server, open }) => {
  await open('/email?email=ann%40kelvor.test');
  const address = page.getByLabel(en['email.whatsYourEmailAddressEmail']);
  await expect(address).toHaveValue('ann@kelvor.test');
  await expect(address).toBeFocused();
  // There is no event to wait for when nothing should happen, so this allows time for an unwanted
  // request to be sent.
  await page.waitForTimeout(300);
  expect(server.seen('POST /auth/otp')).toEqual([]);
  await address.press('Enter');
  await expect(page.getByLabel(en['emailAccounts.codeLabel'])).toBeFocused();
});

for (const kind of ['an invitation', 'a payment']) {
  test(`${kind} opened signed out is followed after signing in`, async ({ page, server, open }) => {
    server.join('lobby', 'ann');
    server.chat('lobby', { title: 'Harbour', brand: 'acme' });
    const brand = { id: 'acme', name: 'Acme', handle: 'acme', avatar: null, verified: true };
    server.world.brands.set('acme', { ...brand, about: '', managers: [] });
    const isInvitation = kind === 'an invitation';
    await open(isInvitation ? `/i/${server.invite('lobby')}` : '/join/lobby');
    const email = button(page, en['welcome.continueWithEmailWelcome']);
    // An invitation shows the welcome screen first, while a payment link leads directly to the
    // address field.
    if (isInvitation) await email.click();
    await expect(page.getByLabel(en['email.whatsYourEmailAddressEmail'])).toBeFocused();
    await page.keyboard.type('ann@kelvor.test\n');
    await expect(page.getByLabel(en['emailAccounts.codeLabel'])).toBeFocused();
    await page.keyboard.type('123456');
    await page.waitForURL('**/chat/lobby');
    // The chat list has rendered out of sight until now.
    await button(page, en['common.back']).first().click();
    // While a title beside a company's name is measured, an invisible copy follows it.
    const title = page.getByText('Harbour', { exact: true }).first();
    // A title measured out of sight could keep next to no width. Polling gives it time to be
    // measured again once the list is visible.
    await expect.poll(async () => (await title.boundingBox())?.width).toBeGreaterThan(20);
    expect(server.log).toEqual([]);
  });
}

test('the terms can be read before signing in', async ({ page, open }) => {
  await open();
  await page.getByRole('link', { name: en['welcome.readTheTermsWelcome'] }).click();
  await expect(page.getByRole('heading', { name: en['terms.contactTerms'] })).toBeAttached();
  await button(page, en['common.back']).click();
  await expect(button(page, en['welcome.continueWithEmailWelcome'])).toBeVisible();
});

test.describe('on a computer', () => {
  /** Mocks the desktop shell. The test sets the phone's decision. */
  const playShell = (page: Page, token: string) =>
    page.addInitScript((approved) => {
      let codes = 0;
      let email = false;
      const shell = {
        decision: {},
        approve: () => (shell.decision = { token: approved, needs_profile: false }),
        // An address begins a link by email and null one by code. Codes are numbered, so CODE-2
        // shows that the app has asked for a new one.
        beginLink: async (address: string | null) => {
          email = address !== null;
          return email
            ? { id: 'by-email' }
            : { id: 'by-code', code: `CODE-${++codes}`, ttl_ms: 9e5 };
        },
        // Only the kind of link begun last gets the decision. After a link by email, a poll for
        // "by-code" compares true with false and gets an empty answer, which decides nothing.
        pollLink: async (id: string) => (email === (id === 'by-email') ? shell.decision : {}),
        closeLink: async () => undefined,
      };
      // Keeps the browser's own function before it is replaced below, or the replacement would
      // call itself. It is bound because `fetch` fails when called on another object.
      const fetch = window.fetch.bind(window);
      const own = 'kelvor-app://desktop/__api';
      Object.assign(window, {
        kelvorDesktop: shell,
        fetch: (url: string, options: RequestInit) =>
          fetch(String(url).replace(own, `${location.origin}/api`), options),
      });
    }, token);
  type Shell = { kelvorDesktop: { decision: object; approve: () => void } };

  test('the phone can sign it in with the code shown', async ({ page, server, open }) => {
    await playShell(page, server.signIn('ann'));
    await open();
    await expect(page.getByText('CODE-1')).toBeVisible();
    await page.evaluate(() => (window as unknown as Shell).kelvorDesktop.approve());
    await page.waitForURL('**/chats');
  });

  test('a declined sign-in by email leads back to the address, and then to a new code', async ({
    page,
    server,
    open,
  }) => {
    await playShell(page, server.signIn('ann'));
    await open();
    await button(page, en['deviceLink.email']).click();
    await page.getByLabel(en['email.whatsYourEmailAddressEmail']).fill('ann@kelvor.test');
    await page.keyboard.press('Enter');
    await expect(page.getByLabel(en['emailAccounts.codeLabel'])).toBeFocused();
    await page.keyboard.type('123456');
    await expect(page.getByText(en['deviceLink.pending'])).toBeVisible();
    await page.evaluate(() => {
      (window as unknown as Shell).kelvorDesktop.decision = { status: 'rejected' };
    });
    await expect(page.getByText(en['deviceLink.declined'])).toBeVisible();
    // Takes the refusal back before the next attempt, which would otherwise be declined at its
    // first poll.
    await page.evaluate(() => {
      (window as unknown as Shell).kelvorDesktop.decision = {};
    });
    await button(page, en['deviceLink.email']).last().click();
    await page.waitForURL('**/email');
    await button(page, en['common.back']).last().click(); // from the code to its address
    await expect(page.getByLabel(en['email.whatsYourEmailAddressEmail'])).toHaveValue(
      'ann@kelvor.test',
    );
    await button(page, en['common.back']).last().click();
    // Going back must begin a new link: the first code was CODE-1, so the second call without an
    // address gives CODE-2.
    await expect(page.getByText('CODE-2')).toBeVisible();
  });

  test.describe('with an account on it', () => {
    test.use({ user: 'ann' });

    test('a dialog of one account doesn’t show to the next', async ({ page, server, open }) => {
      // The page starts with Ann's session, but the shell will hand over Bob's when it approves,
      // so the account changes while the dialog is open.
      await playShell(page, server.signIn('bob'));
      await open('/settings/privacy');
      await page.getByText(en['settings.deleteAccountPrivacy']).click();
      const question = page.getByRole('dialog');
      await expect(question).toBeVisible();
      server.signIn('ann'); // on another device, which ends this session
      await expect(page.getByText('CODE-1')).toBeVisible();
      await page.evaluate(() => (window as unknown as Shell).kelvorDesktop.approve());
      await page.waitForURL('**/chats');
      // Nobody has answered the question, so it must have gone with the session it belonged to.
      await expect(question).toBeHidden();
    });
  });
});
