/**
 * Texts find their own direction ("auto"). That says nothing about what is inside them, so the two components that
 * would hand it on are left out: there would be as many of them as of everything else in a text.
 */
import original from 'react-native-web/dist/exports/createElement';
import { LocaleProvider } from 'react-native-web/dist/modules/useLocale';

export default function createElement(component, props, options) {
  const element = original(component, props, options);
  const { type, props: given } = element;
  const isVain = type === LocaleProvider && given.direction === 'auto' && !given.locale;
  return isVain ? given.children : element;
}
