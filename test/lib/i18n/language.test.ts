/*
 * Runs the language module through whole lives of the app: each `start` loads it afresh, while the
 * phone object and a database on disk carry over what a real phone would keep. A change of
 * language stores the preference, turns the layout if needed and asks for a reload. The reload is
 * only recorded, so a test has to call `start` again to see its effect.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';

/** The phone's state, which survives a restart of the app. */
const newPhone = (languages: string[]) => ({
  languages,
  layout: { isRTL: false, swapsLeftAndRight: true },
  turns: 0,
  reloads: [] as string[],
  refusesToReload: false,
});
/**
 * The mocks read this variable when they are called, so a test can change the phone while the app
 * runs.
 */
let phone = newPhone([]);

/** Starts the app on the phone, with its settings on a real disk. */
async function start(): Promise<typeof import('@/i18n/language')> {
  // Without the reset, `require` would return the module of the previous start with its old
  // language. The mocks have to be in place before the first `require` below.
  jest.resetModules();
  jest.doMock('@/platform/locales', () => ({ deviceLanguages: () => phone.languages }));
  jest.doMock('@/platform/layout', () => ({
    nativeLayout: { ...phone.layout },
    // Only the phone's state changes here. The running app keeps the copy it got at its start, so
    // a new direction shows after a restart.
    setRightToLeft: (rtl: boolean) => {
      phone.turns += 1;
      phone.layout = { isRTL: rtl, swapsLeftAndRight: rtl };
    },
  }));
  jest.doMock('@/platform/reload', () => ({
    reloadApp: async (reason: string) => {
      if (phone.refusesToReload) throw new Error('refused');
      phone.reloads.push(reason);
    },
  }));
  // Storage comes first because the language module already exports the stored preference once it
  // has loaded.
  await require('@/lib/db').prepareStorage();
  return require('@/i18n/language');
}

/**
 * Needs a start of its own to open the database. The flush puts the value on disk, where the next
 * start finds it.
 */
async function store(preference: unknown) {
  await start();
  const db = require('@/lib/db') as typeof import('@/lib/db');
  db.kvSet('interfaceLanguage', preference);
  await db.flushWrites();
}

beforeEach(() => {
  // A folder of its own for each test keeps a stored language from reaching the next one.
  process.env.KELVOR_TEST_DATABASES = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-'));
  phone = newPhone(['en']);
});
afterEach(() => fs.rmSync(process.env.KELVOR_TEST_DATABASES!, { recursive: true }));

// Only the phone's first language counts: with Portuguese before French the app speaks English. A
// stored value that isn't a supported language acts like "auto".
test.each([
  { stored: null, device: ['ar', 'en'], preference: 'auto', lang: 'ar' },
  { stored: null, device: ['pt', 'fr'], preference: 'auto', lang: 'en' },
  { stored: null, device: [], preference: 'auto', lang: 'en' },
  { stored: 'fr', device: ['ar'], preference: 'fr', lang: 'fr' },
  { stored: 'de', device: ['es'], preference: 'auto', lang: 'es' },
  { stored: 5, device: ['es'], preference: 'auto', lang: 'es' },
])('with $stored chosen on a phone of $device the app speaks $lang', async (given) => {
  phone.languages = given.device;
  await store(given.stored);
  const run = await start();
  expect([run.languagePreference, run.lang]).toEqual([given.preference, given.lang]);
});

test('choosing Arabic mirrors the layout on the next start, choosing French restores it', async () => {
  await (await start()).changeLanguage('ar');
  const arabic = await start();
  expect(arabic).toMatchObject({ lang: 'ar', direction: 'rtl', inputAlignment: 'right' });
  expect(arabic.needsDirectionReload).toBe(false);

  await arabic.changeLanguage('fr');
  const french = await start();
  expect(french).toMatchObject({ lang: 'fr', direction: 'ltr', inputAlignment: 'left' });
  expect(french.needsDirectionReload).toBe(false);

  // French and Spanish share a direction, so this change must not touch the layout. It still
  // reloads, which makes three reloads with the two before.
  phone.turns = 0;
  await french.changeLanguage('es');
  expect(phone.turns).toBe(0);
  expect(phone.reloads).toEqual(Array(3).fill('Apply Kelvor language'));
});

test('choosing the device’s language keeps it for good; choosing the current setting does nothing', async () => {
  const run = await start();
  await run.changeLanguage('auto');
  expect(phone.reloads).toEqual([]);
  // English is already spoken, but the setting was "auto". Storing "en" is what holds when the
  // phone turns to French.
  await run.changeLanguage('en');
  phone.languages = ['fr'];
  expect((await start()).lang).toBe('en');
});

test('a failed change of the language changes nothing and can be retried', async () => {
  phone.refusesToReload = true;
  const run = await start();
  await expect(run.changeLanguage('ar')).rejects.toThrow('refused');
  // The layout had to be put back along with the preference; otherwise English would start
  // mirrored and need another reload.
  expect(await start()).toMatchObject({ lang: 'en', needsDirectionReload: false });

  phone.refusesToReload = false;
  // Uses the same run as the failed attempt, so the failure must not leave it blocked as if a
  // change were still under way.
  await run.changeLanguage('ar');
  expect((await start()).lang).toBe('ar');
});

test('of two changes at once only the first counts', async () => {
  const run = await start();
  // The second call arrives before the first has finished. It resolves without storing Arabic or
  // reloading.
  await Promise.all([run.changeLanguage('fr'), run.changeLanguage('ar')]);
  expect(phone.reloads).toHaveLength(1);
  expect((await start()).lang).toBe('fr');
});

test('the app follows the device’s language only with the setting "auto"', async () => {
  const run = await start();
  await run.refreshDeviceLanguage();
  expect(phone.reloads).toHaveLength(0);
  phone.languages = ['es'];
  await run.refreshDeviceLanguage();
  expect(await start()).toMatchObject({ lang: 'es', languagePreference: 'auto' });

  await store('es');
  phone.languages = ['fr'];
  await (await start()).refreshDeviceLanguage();
  // The one reload is from the change to Spanish above; with "es" stored, the phone's French adds
  // none.
  expect(phone.reloads).toHaveLength(1);
});

// Both flags have to agree with the language's direction, so one wrong flag is enough for a
// reload.
test.each([
  ['English after Arabic', 'en', { isRTL: true, swapsLeftAndRight: true }],
  ['Arabic in a left-to-right layout', 'ar', { isRTL: false, swapsLeftAndRight: true }],
  ['Arabic without swapped sides', 'ar', { isRTL: true, swapsLeftAndRight: false }],
])('the app reloads once for the right layout: %s', async (_, language, layout) => {
  phone.languages = [language];
  phone.layout = layout;
  const run = await start();
  expect(run.needsDirectionReload).toBe(true);
  await Promise.all([run.initializeDirection(), run.initializeDirection()]);
  expect(phone.reloads).toEqual(['Apply Kelvor layout direction']);
  const next = await start();
  expect(next.needsDirectionReload).toBe(false);
  // Once the layout fits, this does nothing; otherwise the app would reload on each start.
  await next.initializeDirection();
  expect(phone.reloads).toHaveLength(1);
});
