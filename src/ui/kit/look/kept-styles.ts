import { StyleSheet, type ViewStyle } from 'react-native';

type Value = string | number | boolean | undefined;

/**
 * A style that depends on a few values, made once for each of them: the page draws styles that it knows much faster.
 * Not for values that differ from one thing to the next.
 */
export function keptStyle<Values extends Value[], Style extends object = ViewStyle>(
  make: (...values: Values) => Style,
): (...values: Values) => Style {
  const kept = new Map<string, Style>();
  return (...values) => {
    const key = values.join('|');
    let style = kept.get(key);
    if (!style) {
      ({ style } = StyleSheet.create({ style: make(...values) }));
      kept.set(key, style);
    }
    return style;
  };
}
