/** Browsers reveal only these device names. */
export function deviceName(): string {
  const model = /Macintosh|iPhone|iPad/.exec(navigator.userAgent)?.[0];
  return model ? `Apple ${model}` : '';
}

/** Keys as in user agents. The first match counts: Android is also a Linux. */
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
