import { KeyboardEvents, useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';

/** What the keyboard on the screen does to the app. */
export {
  KeyboardAvoidingView,
  KeyboardAwareScrollView as KeyboardScrollView,
  KeyboardProvider,
  /** Follows the keyboard frame by frame, with worklets. */
  useKeyboardHandler,
} from 'react-native-keyboard-controller';

/** How far the keyboard reaches up, while it moves too. */
export const useKeyboardHeight = () => useReanimatedKeyboardAnimation().height;

/** What is typed on never tells whether it has keys; the return key breaks the line. */
export const hasRealKeyboard = (): boolean => false;

/** It comes and goes with events that tell its height. */
export const isKeyboardReported = true;

/** Tells when the keyboard starts to come and to go. */
export function watchKeyboard(changed: (isUp: boolean) => void): () => void {
  const coming = KeyboardEvents.addListener('keyboardWillShow', () => changed(true));
  const going = KeyboardEvents.addListener('keyboardWillHide', () => changed(false));
  return () => {
    coming.remove();
    going.remove();
  };
}
