/** In the page gestures are followed by the browser's own events. */
export { View as GestureRoot } from 'react-native';
