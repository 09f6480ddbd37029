import { StyleSheet } from 'react-native';

/** A wide window is no stretched phone: what is read stands in its middle, what is pressed in a narrower column. */
export const columns = StyleSheet.create({
  text: { width: '100%', maxWidth: 720, alignSelf: 'center' },
  panel: { width: '100%', maxWidth: 480, alignSelf: 'center' },
});
