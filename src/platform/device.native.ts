import { manufacturer, modelName, osName, platformApiLevel, totalMemory } from 'expo-device';
import { Platform } from 'react-native';

/** Manufacturer and model, as far as the device reveals them. */
export const deviceName = (): string => [manufacturer, modelName].filter(Boolean).join(' ');

export const systemName = (): string => osName ?? '';

const LEAST_MEMORY = 5.2 * 2 ** 30;

/** Whether this Android phone can blur what is behind a bar without stuttering. */
export const isFastAndroid = (): boolean =>
  Platform.OS === 'android' && (platformApiLevel ?? 0) >= 31 && (totalMemory ?? 0) >= LEAST_MEMORY;
