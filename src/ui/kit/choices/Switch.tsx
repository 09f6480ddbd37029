import { Platform, Switch as PlatformSwitch, type SwitchProps } from 'react-native';
import { fieldEdge } from '../look/fills';
import { useTheme } from '../look/theme';

/** On or off. As the `right` of a `Row` it is turned by a tap anywhere on the row. */
export function Switch(props: SwitchProps) {
  const theme = useTheme();
  return (
    <PlatformSwitch
      trackColor={{ false: fieldEdge(theme), true: theme.accent }}
      thumbColor={Platform.OS === 'ios' ? undefined : '#fff'}
      ios_backgroundColor={fieldEdge(theme)}
      {...(Platform.OS === 'web' ? { activeThumbColor: '#fff' } : {})}
      {...props}
      style={[props.disabled ? { opacity: 0.45 } : undefined, props.style]}
    />
  );
}
