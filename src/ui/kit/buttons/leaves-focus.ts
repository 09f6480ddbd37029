import { Platform } from 'react-native';

/**
 * For buttons that are pressed while writing: in the page they would take the focus from the field,
 * which closes a phone's keyboard.
 */
export const leavesFocus: object =
  Platform.OS === 'web' ? { onMouseDown: (event: MouseEvent) => event.preventDefault() } : {};
