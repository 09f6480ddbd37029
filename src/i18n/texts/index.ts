/** In the page each language has a file of its own, but for English, which comes with the app. */
import type { Language } from '../language';
import { en } from './en';
import type { TextKey } from './translation';

export type TextTable = Readonly<Record<TextKey, string>>;

const files = {
  ar: async () => (await import('./ar')).ar,
  fr: async () => (await import('./fr')).fr,
  es: async () => (await import('./es')).es,
};

const isKeptApart = (language = ''): language is keyof typeof files =>
  Object.hasOwn(files, language);

const tables: Partial<Record<Language, TextTable>> = { en };

/** The texts of a language that was loaded; English ones for any other. */
export const textTable = (language: Language): TextTable => tables[language] ?? en;

const TRIES = 4;

/** To be waited for before a text of the language is asked for. Where its file can't be had, English has to do. */
export async function loadTexts(language: string | undefined): Promise<void> {
  if (!isKeptApart(language)) return;
  for (let tries = 1; !tables[language] && tries <= TRIES; tries += 1) {
    try {
      tables[language] = await files[language]();
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 300 * tries));
    }
  }
}
