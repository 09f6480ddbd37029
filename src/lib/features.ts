/** What the server has switched on for this account. Only exactly true counts: anything else is off. */
import type { DeviceControls } from './records';
import { useStore } from './store';

/** In the order in which the administration lists them. */
export const featureNames = [
  'payments',
  'ads',
  'device_linking',
  'device_enforcement',
  'storage_v2_ops',
  'gif',
  'integrations_external',
  'direct_calls',
  'ai_assistant_setup',
] as const;

export type FeatureName = (typeof featureNames)[number];

export const useFeature = (name: FeatureName): boolean =>
  useStore(({ features }) => features[name] === true);

/** Tools with which instructors protect their content on the members' devices. */
export const useDeviceControl = (name: keyof DeviceControls): boolean =>
  useStore(
    ({ features, device_controls }) =>
      features.device_enforcement === true && device_controls?.[name] === true,
  );

/** Earnings stay within reach after payments have been switched off. */
export const useEarningsAccess = (): boolean =>
  useStore(({ features, has_earnings }) => features.payments === true || !!has_earnings);
