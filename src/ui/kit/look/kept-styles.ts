import { StyleSheet, type ViewStyle } from 'react-native';

type Value = string | number | boolean | undefined;

/**
 * Creates a style once for each set of values: the page renders known styles much faster. Use it
 * only where few sets occur, since each is kept.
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
