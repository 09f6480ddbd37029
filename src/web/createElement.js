/**
 * Texts find their own direction ("auto"). That says nothing about what is inside them, so the two components that
 * would hand it on are left out: there would be as many of them as of everything else in a text.
 *
 * `dataSet.lang` is the language in which screen readers say a thing. As the prop `lang` it would change the layout's
 * direction too.
 *
 * A button is disabled by `aria-disabled` alone, and the toolkit ignores its presses: by `disabled` the browser would
 * take the focus from whoever has just pressed it, and not give it back.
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
