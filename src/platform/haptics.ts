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

/** Gives haptic feedback, where the device supports it. */
export function haptic(feeling: keyof typeof FEELINGS): void {
  FEELINGS[feeling]().catch(() => undefined);
}
