/**
 * The interface language and what depends on it. All of it is fixed while the app runs: changing
 * the language or the layout direction reloads the app.
 */
import { flushWrites, kvGet, kvSet } from '@/lib/db';
import { nativeLayout, setRightToLeft } from '@/platform/layout';
import { deviceLanguages } from '@/platform/locales';
import { reloadApp } from '@/platform/reload';

export const languages = ['ar', 'en', 'fr', 'es'] as const;
export type Language = (typeof languages)[number];

export const languagePreferences = ['auto', ...languages] as const;
export type LanguagePreference = (typeof languagePreferences)[number];

const PREFERENCE_KEY = 'interfaceLanguage';

const isLanguage = (value: unknown): value is Language => languages.some((one) => one === value);

function deviceLanguage(): Language {
  const [favourite] = deviceLanguages();
  return isLanguage(favourite) ? favourite : 'en';
}

export const languageForPreference = (preference: LanguagePreference): Language =>
  preference === 'auto' ? deviceLanguage() : preference;

const stored = kvGet(PREFERENCE_KEY);
export const languagePreference: LanguagePreference = isLanguage(stored) ? stored : 'auto';

export const lang: Language = languageForPreference(languagePreference);
export const isRTL = lang === 'ar';
/** For the platform's formatters: the language, with the digits 0 to 9. */
export const locale = `${lang}-u-nu-latn`;
export const direction = isRTL ? 'rtl' : 'ltr';
/** Amounts, codes, handles and keys read from the left in every language. */
export const dataDirection = 'ltr';
export const inputAlignment = isRTL ? 'right' : 'left';

/** The platform's layout is still that of another language. */
export const needsDirectionReload =
  nativeLayout.isRTL !== isRTL || (isRTL && !nativeLayout.swapsLeftAndRight);

/** Not reset after a successful reload, which ends this run. */
let reloading = false;

/** Restores the stored settings after a failed language change. */
async function keepLanguage(turned: boolean): Promise<void> {
  kvSet(PREFERENCE_KEY, languagePreference);
  if (turned) setRightToLeft(isRTL);
  await flushWrites();
}

async function reloadWithLanguage(
  language: Language,
  preference: LanguagePreference,
): Promise<void> {
  const turns = (language === 'ar') !== isRTL;
  reloading = true;
  try {
    kvSet(PREFERENCE_KEY, preference);
    await flushWrites();
    if (turns) setRightToLeft(!isRTL);
    await reloadApp('Apply Kelvor language');
  } catch (error) {
    reloading = false;
    await keepLanguage(turns).catch(() => undefined);
    throw error;
  }
}

/** Stores the choice and reloads the app. On failure, restores the old choice and throws. */
export async function changeLanguage(preference: LanguagePreference): Promise<void> {
  if (reloading || preference === languagePreference) return;
  await reloadWithLanguage(languageForPreference(preference), preference);
}

/** Follows the device's language, when the user left the choice to the device. */
export async function refreshDeviceLanguage(): Promise<void> {
  if (reloading || languagePreference !== 'auto') return;
  const language = deviceLanguage();
  if (language !== lang) await reloadWithLanguage(language, 'auto');
}

/** Reloads the app if the platform's layout is that of another language. */
export async function initializeDirection(): Promise<void> {
  if (reloading || !needsDirectionReload) return;
  reloading = true;
  try {
    await flushWrites();
    setRightToLeft(isRTL);
    await reloadApp('Apply Kelvor layout direction');
  } catch (error) {
    reloading = false;
    throw error;
  }
}
