/** Features that the server has switched on for this account. Only `true` means on. */
import type { DeviceControls } from './records';
import type { FeatureName } from './records/feature-names';
import { UNKNOWN_FEATURES, useStore } from './store';

export { featureNames, type FeatureName } from './records/feature-names';

export const useFeature = (name: FeatureName): boolean =>
  useStore(({ features }) => features[name] === true);

/** Whether the server has sent the features. Until then, none counts as switched off. */
export const useFeaturesKnown = (): boolean =>
  useStore(({ features }) => features !== UNKNOWN_FEATURES);

/** Whether instructors may use this tool to protect their content on members' devices. */
export const useDeviceControl = (name: keyof DeviceControls): boolean =>
  useStore(
    ({ features, device_controls }) =>
      features.device_enforcement === true && device_controls?.[name] === true,
  );

/** Earnings stay reachable after payments have been switched off. */
export const useEarningsAccess = (): boolean =>
  useStore(({ features, has_earnings }) => features.payments === true || !!has_earnings);

export const usePlatformStaff = (): boolean => useStore(({ me }) => me?.platform_admin === true);
