import {
  KeyboardController,
  KeyboardEvents,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';

/** The on-screen keyboard and the views that make room for it. */
export {
  KeyboardAvoidingView,
  KeyboardAwareScrollView as KeyboardScrollView,
  KeyboardProvider,
  /** Follows the keyboard frame by frame, with worklets. */
  useKeyboardHandler,
} from 'react-native-keyboard-controller';

/** The keyboard's height, also while it moves. */
export const useKeyboardHeight = () => useReanimatedKeyboardAnimation().height;

/** Phones don't report a physical keyboard, so the return key always breaks the line. */
export const hasRealKeyboard = (): boolean => false;

/** The keyboard reports its height with events. */
export const isKeyboardReported = true;

/** Reports how much of the window the keyboard covers while the user types; otherwise null. */
export function watchWriting(changed: (covered: number | null) => void): () => void {
  if (KeyboardController.isVisible()) changed(KeyboardController.state().height);
  const coming = KeyboardEvents.addListener('keyboardWillShow', ({ height }) => changed(height));
  const going = KeyboardEvents.addListener('keyboardWillHide', () => changed(null));
  return () => {
    coming.remove();
    going.remove();
  };
}

/** Reports when the keyboard starts to show and to hide. */
export const watchKeyboard = (changed: (isUp: boolean) => void): (() => void) =>
  watchWriting((covered) => changed(covered !== null));
