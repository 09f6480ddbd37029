import { Platform } from 'react-native';

/**
 * For text that the message's spoken label already contains: hides it from screen readers in
 * browsers. On phones, the label of the view around it replaces it anyway.
 */
export const SAID: object = Platform.OS === 'web' ? { 'aria-hidden': true } : {};
