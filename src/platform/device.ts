import { Platform } from 'react-native';

/** Loaded when it is asked for: in a page it takes the browser's long name apart, which holds up the start. */
const device = () => require('expo-device') as typeof import('expo-device');

/** Maker and model, as far as the device tells them. */
export const deviceName = (): string => {
  const { manufacturer, modelName } = device();
  return [manufacturer, modelName].filter(Boolean).join(' ');
};

export const systemName = (): string => device().osName ?? '';

const LEAST_MEMORY = 5.2 * 2 ** 30;

/** Whether this is an Android phone that can blur what lies behind a bar without stuttering. */
export function isFastAndroid(): boolean {
  if (Platform.OS !== 'android') return false;
  const { platformApiLevel, totalMemory } = device();
  return (platformApiLevel ?? 0) >= 31 && (totalMemory ?? 0) >= LEAST_MEMORY;
}
