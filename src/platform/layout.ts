import { I18nManager } from 'react-native';

/** How this run of the app is laid out; the platform fixed it when the run began. */
export const nativeLayout = {
  isRTL: I18nManager.isRTL,
  /** Whether a right-to-left layout exchanges left and right in styles. */
  swapsLeftAndRight: I18nManager.doLeftAndRightSwapInRTL,
};

/** Lays the app out from the right, or no longer; it counts from the next start or reload. */
export function setRightToLeft(rtl: boolean): void {
  I18nManager.allowRTL(rtl);
  I18nManager.forceRTL(rtl);
  I18nManager.swapLeftAndRightInRTL(rtl);
}
