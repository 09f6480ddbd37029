import { Platform, Switch as PlatformSwitch, type SwitchProps } from 'react-native';
import { underWhite } from '../look/fills';
import { legible } from '../look/legible';
import { useTheme } from '../look/theme';

/** As the `right` of a `Row`, it is toggled by a tap anywhere on the row. */
export function Switch(props: SwitchProps) {
  const theme = useTheme();
  const off = legible(theme.line, theme.surface, 3);
  return (
    <PlatformSwitch
      trackColor={{ false: off, true: underWhite(theme, theme.accent) }}
      thumbColor={Platform.OS === 'ios' ? undefined : '#fff'}
      ios_backgroundColor={off}
      {...(Platform.OS === 'web' ? { activeThumbColor: '#fff' } : {})}
      {...props}
      style={[props.disabled ? { opacity: 0.45 } : undefined, props.style]}
    />
  );
}
