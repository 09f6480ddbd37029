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

/** Before the first tap, browsers refuse to vibrate and log an error. Phones have no such property. */
const isUntouched = (): boolean => globalThis.navigator?.userActivation?.hasBeenActive === false;

/** Gives haptic feedback, where the device supports it. */
export function haptic(feeling: keyof typeof FEELINGS): void {
  if (isUntouched()) return;
  FEELINGS[feeling]().catch(() => undefined);
}
