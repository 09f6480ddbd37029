import { getLocales } from 'expo-localization';

/** The codes of the languages the device's owner reads, the favourite first. */
export const deviceLanguages = (): string[] =>
  getLocales().map(({ languageCode, languageTag }) =>
    (languageCode ?? languageTag.split('-')[0] ?? '').toLowerCase(),
  );
