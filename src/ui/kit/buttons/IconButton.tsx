import { StyleSheet } from 'react-native';
import { Icon } from '../look/Icon';
import type { IconProps } from '../look/Pictogram';
import { Press, type PressProps } from './Press';

export interface IconButtonProps extends Omit<
  PressProps,
  'children' | 'style' | 'accessibilityLabel'
> {
  icon: IconProps['name'];
  /** What it does, for screen readers. */
  label: string;
  color: string;
  /** The icon's size. The button itself is always large enough for a finger. */
  size?: number;
}

/** A button that shows only an icon. */
export const IconButton = ({ icon, label, color, size, ...press }: IconButtonProps) => (
  <Press {...press} accessibilityLabel={label} style={styles.button}>
    <Icon name={icon} size={size} color={color} />
  </Press>
);

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
