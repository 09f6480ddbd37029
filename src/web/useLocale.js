/**
 * The context for the reading direction of a part of the page. react-native-web creates a new value
 * on each render, which renders everything inside again: in a sheet with a long list, on every
 * keystroke. Here, equal values are one object.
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
