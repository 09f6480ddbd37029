import { StyleSheet, View } from 'react-native';
import { Caption } from '../text/Caption';
import { Input, type InputProps } from './Input';

/** A text field with its name above it: there it has room in every language, also once something is written. */
export const LabelledInput = ({ label, ...rest }: InputProps & { label: string }) => (
  <View style={styles.field}>
    <Caption ofField>{label}</Caption>
    <Input accessibilityLabel={label} {...rest} />
  </View>
);

const styles = StyleSheet.create({ field: { gap: 6 } });
