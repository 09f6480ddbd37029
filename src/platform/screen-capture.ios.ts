import * as ScreenCapture from 'expo-screen-capture';

/** Blocks screenshots while any key is held, where the device supports it. */
export function preventCapture(key: string): void {
  ScreenCapture.preventScreenCaptureAsync(key).catch(() => undefined);
}

export function allowCapture(key: string): void {
  ScreenCapture.allowScreenCaptureAsync(key).catch(() => undefined);
}
