import { AccessibilityInfo } from 'react-native';

/** Has screen readers say the text once, after what they are saying now. */
export const announce = (text: string): void =>
  AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
