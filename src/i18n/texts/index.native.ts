import type { Language } from '../language';
import type { TextTable } from './index';

// A table is thousands of texts: one is read only when its language is first needed.
/* eslint-disable typescript/no-require-imports */
const read: Record<Language, () => TextTable> = {
  ar: () => (require('./ar') as typeof import('./ar')).ar,
  en: () => (require('./en') as typeof import('./en')).en,
  fr: () => (require('./fr') as typeof import('./fr')).fr,
  es: () => (require('./es') as typeof import('./es')).es,
};

export const textTable = (language: Language): TextTable => read[language]();

export const loadTexts = (_language: string | undefined): Promise<void> => Promise.resolve();
