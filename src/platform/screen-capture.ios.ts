import * as ScreenCapture from 'expo-screen-capture';

/** No pictures of the screen while any key is held. A device that can't do it goes on without. */
export function preventCapture(key: string): void {
  ScreenCapture.preventScreenCaptureAsync(key).catch(() => undefined);
}

export function allowCapture(key: string): void {
  ScreenCapture.allowScreenCaptureAsync(key).catch(() => undefined);
}
