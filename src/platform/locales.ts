import { getCalendars, getLocales } from 'expo-localization';

/** The codes of the languages the device's owner reads, the favourite first. */
export const deviceLanguages = (): string[] =>
  getLocales().map(({ languageCode, languageTag }) =>
    (languageCode ?? languageTag.split('-')[0] ?? '').toLowerCase(),
  );

/** The device's time zone by its common name, such as "Europe/Madrid". */
export const deviceTimeZone = (): string =>
  getCalendars()[0]?.timeZone ?? new Intl.DateTimeFormat().resolvedOptions().timeZone;
