import { AccessibilityInfo } from 'react-native';

/** Has a screen reader say the text, once and politely: after what it is saying now. */
export const announce = (text: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
