import { Platform } from 'react-native';

/**
 * For what a message's own sentence has said already: a browser's readers leave it out. On phones they do by
 * themselves, as the view around it speaks.
 */
export const SAID: object = Platform.OS === 'web' ? { 'aria-hidden': true } : {};
