import { StyleSheet } from 'react-native';
import { Icon } from '../look/Icon';
import type { IconProps } from '../look/Pictogram';
import { Press, type PressProps } from './Press';

export interface IconButtonProps extends Omit<
  PressProps,
  'children' | 'style' | 'accessibilityLabel'
> {
  icon: IconProps['name'];
  /** What it does, for those who don't see the sign. */
  label: string;
  color: string;
  /** Of the sign. The button has room for a finger in any case. */
  size?: number;
}

/** A button that is a sign alone. */
export const IconButton = ({ icon, label, color, size, ...press }: IconButtonProps) => (
  <Press {...press} accessibilityLabel={label} style={styles.button}>
    <Icon name={icon} size={size} color={color} />
  </Press>
);

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
