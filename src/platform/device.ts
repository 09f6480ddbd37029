import * as Device from 'expo-device';

/** Maker and model, as far as the device tells them. */
export const deviceName = (): string =>
  [Device.manufacturer, Device.modelName].filter(Boolean).join(' ');

export const systemName = (): string => Device.osName ?? '';
