import { StyleSheet, View } from 'react-native';
import { Txt } from '../text/Txt';
import { Input, type InputProps } from './Input';

/** A text field with its name above it: there it has room in every language, also once something is written. */
export const LabelledInput = ({ label, ...rest }: InputProps & { label: string }) => (
  <View style={styles.field}>
    <Txt aria-hidden size={13} dim={2}>
      {label}
    </Txt>
    <Input accessibilityLabel={label} {...rest} />
  </View>
);

const styles = StyleSheet.create({ field: { gap: 4 } });
