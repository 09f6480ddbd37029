/** Browsers name their system, and of devices no others than these. */
export function deviceName(): string {
  const model = /Macintosh|iPhone|iPad/.exec(navigator.userAgent)?.[0];
  return model ? `Apple ${model}` : '';
}

/** By what browsers call them. The first counts: Android is a Linux too. */
const SYSTEMS = {
  Windows: 'Windows',
  Macintosh: 'Mac OS',
  iPhone: 'iOS',
  iPad: 'iOS',
  CrOS: 'Chromium OS',
  Android: 'Android',
  Linux: 'Linux',
};

export function systemName(): string {
  const [, system] =
    Object.entries(SYSTEMS).find(([name]) => navigator.userAgent.includes(name)) ?? [];
  return system ?? '';
}

export const isFastAndroid = (): boolean => false;
