import { KeyboardEvents, useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';

/** What the keyboard on the screen does to the app. */
export {
  KeyboardAvoidingView,
  KeyboardAwareScrollView as KeyboardScrollView,
  KeyboardProvider,
} from 'react-native-keyboard-controller';

/** How far the keyboard reaches up, while it moves too. */
export const useKeyboardHeight = () => useReanimatedKeyboardAnimation().height;

/** What is typed on never tells whether it has keys; the return key breaks the line. */
export const hasRealKeyboard = (): boolean => false;

/** Tells when the keyboard starts to come and to go. */
export function watchKeyboard(changed: (isUp: boolean) => void): () => void {
  const coming = KeyboardEvents.addListener('keyboardWillShow', () => changed(true));
  const going = KeyboardEvents.addListener('keyboardWillHide', () => changed(false));
  return () => {
    coming.remove();
    going.remove();
  };
}
