/**
 * Texts have the direction "auto", which tells their children nothing. So the two components that
 * would pass it on are left out: they would double the number of components in a text.
 *
 * `dataSet.lang` is the language for screen readers. As the prop `lang` it would also change the
 * layout's direction.
 *
 * Disabled buttons have only `aria-disabled`, and react-native-web ignores their presses. With
 * `disabled`, the browser would take the focus from a button that was just pressed and not return
 * it.
 */
import { cloneElement } from 'react';
import original from 'react-native-web/dist/exports/createElement';
import { LocaleProvider } from './useLocale';

function withLanguage(props) {
  const { lang, ...dataSet } = props.dataSet;
  return { ...props, dataSet, lang };
}

export default function createElement(component, props, options) {
  const element = original(component, props?.dataSet?.lang ? withLanguage(props) : props, options);
  const { type, props: given } = element;
  if (type === 'button' && given.disabled) return cloneElement(element, { disabled: undefined });
  return type === LocaleProvider && given.direction === 'auto' ? given.children : element;
}
