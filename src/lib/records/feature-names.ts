/** Features that staff switch on and off for everybody, in display order. */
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
