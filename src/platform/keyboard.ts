import { KeyboardEvents } from 'react-native-keyboard-controller';

/** Tells when the keyboard on the screen starts to come and to go. The page has none. */
export function watchKeyboard(changed: (isUp: boolean) => void): () => void {
  const coming = KeyboardEvents.addListener('keyboardWillShow', () => changed(true));
  const going = KeyboardEvents.addListener('keyboardWillHide', () => changed(false));
  return () => {
    coming.remove();
    going.remove();
  };
}
