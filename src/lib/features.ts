/** What the server has switched on for this account. Only exactly true counts: anything else is off. */
import type { DeviceControls } from './records';
import type { FeatureName } from './records/feature-names';
import { UNKNOWN_FEATURES, useStore } from './store';

export { featureNames, type FeatureName } from './records/feature-names';

export const useFeature = (name: FeatureName): boolean =>
  useStore(({ features }) => features[name] === true);

/** Whether the server has told what is on: before that, nothing counts as switched off. */
export const useFeaturesKnown = (): boolean =>
  useStore(({ features }) => features !== UNKNOWN_FEATURES);

/** Tools with which instructors protect their content on the members' devices. */
export const useDeviceControl = (name: keyof DeviceControls): boolean =>
  useStore(
    ({ features, device_controls }) =>
      features.device_enforcement === true && device_controls?.[name] === true,
  );

/** Earnings stay within reach after payments have been switched off. */
export const useEarningsAccess = (): boolean =>
  useStore(({ features, has_earnings }) => features.payments === true || !!has_earnings);

/** Whether the user is of the platform's staff. */
export const usePlatformStaff = (): boolean => useStore(({ me }) => me?.platform_admin === true);
