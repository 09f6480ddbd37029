/**
 * Like the original, but compiles a style when it is first drawn: the app creates thousands, and a
 * screen uses few.
 */
import { atomic, classic, inline } from 'react-native-web/dist/exports/StyleSheet/compiler';
import { createSheet } from 'react-native-web/dist/exports/StyleSheet/dom';
import { styleq } from 'styleq';
import { localizeStyle } from 'styleq/transform-localize-style';
import { preprocess } from './preprocess';

const SHADOWS = { shadow: true, textShadow: true };
const sheet = createSheet();
/** Maps each style from `create` to its compiled form or, before its first use, its class name. */
const made = new WeakMap();
/** Rules that are already in the sheet: most styles repeat rules of others. */
const written = new WeakSet();

function compile(style, name) {
  const [compiled, all] = name ? classic(style, name) : atomic(preprocess(style, SHADOWS));
  for (const rules of all) {
    if (written.has(rules)) continue;
    written.add(rules);
    const [texts, order] = rules;
    for (const text of texts) sheet.insert(text, order);
  }
  return compiled;
}

function resolve(style, isRTL, options) {
  let compiled = made.get(style);
  if (compiled === undefined) return preprocess(style, options);
  if (typeof compiled === 'string') {
    compiled = compile(style, compiled);
    made.set(style, compiled);
  }
  return localizeStyle(compiled, isRTL);
}

function create(styles) {
  for (const [name, style] of Object.entries(styles)) {
    if (style && style.$$css !== true)
      made.set(style, name.includes('$raw') ? name.split('$raw')[0] : '');
  }
  return styles;
}

export default function StyleSheet(styles, { writingDirection, ...options } = {}) {
  const isRTL = writingDirection === 'rtl';
  const all = { ...SHADOWS, ...options };
  const props = styleq.factory({ transform: (style) => resolve(style, isRTL, all) })(styles);
  if (props[1] != null) props[1] = inline(props[1], isRTL);
  return props;
}

const cover = { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 };
StyleSheet.absoluteFillObject = cover;
StyleSheet.absoluteFill = create({ cover: { ...cover } }).cover;
StyleSheet.create = create;
StyleSheet.compose = (first, second) => [first, second];
StyleSheet.flatten = (...styles) =>
  Object.assign({}, ...styles.flat(Infinity).filter((style) => typeof style === 'object'));
StyleSheet.getSheet = () => ({ id: sheet.id, textContent: sheet.getTextContent() });
StyleSheet.hairlineWidth = 1;
