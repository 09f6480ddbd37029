import { setBackgroundColorAsync } from 'expo-system-ui';

export const rewriteAddress = (_rewrite: (address: string) => string): void => undefined;

export const nameLanguage = (_language: string): void => undefined;

export const titlePage = (_screen: string): undefined => undefined;

/** Colours the area behind the app, which shows while screens or the keyboard move. */
export const colourBehindApp = (
  background: string,
  _isDark: boolean,
  _follows: 'system' | 'app',
): void => void setBackgroundColorAsync(background).catch(() => undefined);

export const forgetColours = (): void => undefined;

export const hasMouse = (): boolean => false;

export const askBeforeClosing = (_isNeeded: () => boolean): void => undefined;
