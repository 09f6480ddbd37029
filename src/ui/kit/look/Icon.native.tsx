import { View } from 'react-native';
import { keptStyle } from './kept-styles';
import { type IconProps, isTurned, Pictogram } from './Pictogram';

const boxOf = keptStyle((size: number, turned: boolean) => ({
  width: size,
  height: size,
  flexShrink: 0,
  ...(turned && { transform: [{ scaleX: -1 }] }),
}));

/** An icon, hidden from screen readers: the control around it has a name. */
export function Icon({ name, size = 22, color = '#000', width = 1.8 }: IconProps) {
  return (
    <View aria-hidden style={boxOf(size, isTurned(name))}>
      <Pictogram name={name} size={size} color={color} width={width} />
    </View>
  );
}
