/** In the page, gestures use the browser's own events. */
export { View as GestureRoot } from 'react-native';
