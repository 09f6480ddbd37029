/** Wraps everything that handles gestures. */
export { GestureHandlerRootView as GestureRoot } from 'react-native-gesture-handler';
