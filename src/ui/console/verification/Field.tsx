import { StyleSheet, View } from 'react-native';
import { type InputProps, LabelledInput } from '../../kit';

/** A text field of a long form, with the same space above it as the choices have. */
export const Field = (props: InputProps & { label: string }) => (
  <View style={styles.field}>
    <LabelledInput autoCapitalize="none" maxLength={500} {...props} />
  </View>
);

const styles = StyleSheet.create({ field: { marginTop: 14 } });
