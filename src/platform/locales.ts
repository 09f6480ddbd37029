import { getLocales } from 'expo-localization';

/** The codes of the device's languages, the preferred one first. */
export const deviceLanguages = (): string[] =>
  getLocales().map(({ languageCode, languageTag }) =>
    (languageCode ?? languageTag.split('-')[0] ?? '').toLowerCase(),
  );
