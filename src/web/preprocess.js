/** Left and right in styles follow the layout's direction, as they do on phones. */
import original from 'react-native-web/dist/exports/StyleSheet/preprocess';

export * from 'react-native-web/dist/exports/StyleSheet/preprocess';

const SIDE = {
  left: 'start',
  right: 'end',
  borderTopLeftRadius: 'borderTopStartRadius',
  borderTopRightRadius: 'borderTopEndRadius',
  borderBottomLeftRadius: 'borderBottomStartRadius',
  borderBottomRightRadius: 'borderBottomEndRadius',
};
for (const [side, edge] of [
  ['Left', 'Start'],
  ['Right', 'End'],
]) {
  for (const name of ['margin', 'padding']) SIDE[name + side] = name + edge;
  for (const name of ['Width', 'Color', 'Style'])
    SIDE['border' + side + name] = 'border' + edge + name;
}

export function preprocess(style, options) {
  let out = style;
  for (const key in style) {
    const to = SIDE[key];
    const align = key === 'textAlign' && { left: 'start', right: 'end' }[style[key]];
    if (!to && !align) continue;
    if (out === style) out = { ...style };
    if (align) out.textAlign = align;
    else {
      out[to] ??= style[key];
      delete out[key];
    }
  }
  return original(out, options);
}
export default preprocess;
