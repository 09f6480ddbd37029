import { I18nManager } from 'react-native';

/** The layout of this run. The platform fixes it at start. */
export const nativeLayout = {
  isRTL: I18nManager.isRTL,
  /** Whether a right-to-left layout exchanges left and right in styles. */
  swapsLeftAndRight: I18nManager.doLeftAndRightSwapInRTL,
};

/** Turns the right-to-left layout on or off, from the next start or reload. */
export function setRightToLeft(rtl: boolean): void {
  I18nManager.allowRTL(rtl);
  I18nManager.forceRTL(rtl);
  I18nManager.swapLeftAndRightInRTL(rtl);
}
