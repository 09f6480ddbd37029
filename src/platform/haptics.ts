import * as Haptics from 'expo-haptics';

const { ImpactFeedbackStyle, NotificationFeedbackType } = Haptics;

const FEELINGS = {
  selection: () => Haptics.selectionAsync(),
  light: () => Haptics.impactAsync(ImpactFeedbackStyle.Light),
  medium: () => Haptics.impactAsync(ImpactFeedbackStyle.Medium),
  success: () => Haptics.notificationAsync(NotificationFeedbackType.Success),
  warning: () => Haptics.notificationAsync(NotificationFeedbackType.Warning),
  error: () => Haptics.notificationAsync(NotificationFeedbackType.Error),
};

/** A short feeling in the hand; a device that can't give it does nothing. */
export function haptic(feeling: keyof typeof FEELINGS): void {
  FEELINGS[feeling]().catch(() => undefined);
}
