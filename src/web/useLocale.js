/**
 * Which way a part of the page is read, for all that lies in it. The toolkit makes a new record of that whenever such a
 * part is drawn, and everything inside is drawn again: in a sheet with a long list, at every letter that is typed. Here
 * each answer has one record.
 */
import { createContext, createElement, useContext } from 'react';
import { isLocaleRTL } from 'react-native-web/dist/modules/useLocale/isLocaleRTL';

const known = new Map();

function recordOf(direction, locale) {
  const key = `${direction} ${locale}`;
  if (!known.has(key)) known.set(key, { direction, locale });
  return known.get(key);
}

const Locale = createContext(recordOf('ltr', 'en-US'));

export const useLocaleContext = () => useContext(Locale);

export const getLocaleDirection = (locale) => (isLocaleRTL(locale) ? 'rtl' : 'ltr');

export function LocaleProvider({ direction, locale, children }) {
  if (!direction && !locale) return children;
  const value = recordOf(locale ? getLocaleDirection(locale) : direction, locale);
  return createElement(Locale.Provider, { value }, children);
}
