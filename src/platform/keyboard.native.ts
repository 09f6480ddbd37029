import {
  KeyboardController,
  KeyboardEvents,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';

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

/** Tells how much of the window is covered while somebody writes; null when nobody does. */
export function watchWriting(changed: (covered: number | null) => void): () => void {
  if (KeyboardController.isVisible()) changed(KeyboardController.state().height);
  const coming = KeyboardEvents.addListener('keyboardWillShow', ({ height }) => changed(height));
  const going = KeyboardEvents.addListener('keyboardWillHide', () => changed(null));
  return () => {
    coming.remove();
    going.remove();
  };
}

/** Tells when the keyboard starts to come and to go. */
export const watchKeyboard = (changed: (isUp: boolean) => void): (() => void) =>
  watchWriting((covered) => changed(covered !== null));
