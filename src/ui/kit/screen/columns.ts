import { StyleSheet } from 'react-native';

const TEXT = 720;

/** A wide window is no stretched phone: what is read stands in its middle, what is pressed in a narrower column. */
export const columns = StyleSheet.create({
  text: { width: '100%', maxWidth: TEXT, alignSelf: 'center' },
  panel: { width: '100%', maxWidth: 480, alignSelf: 'center' },
});

/** The room that a window leaves on each side of the text. */
export const besideText = (windowWidth: number): number => Math.max(0, (windowWidth - TEXT) / 2);
