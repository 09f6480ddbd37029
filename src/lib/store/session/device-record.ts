import { t } from '@/i18n';
import { desktop } from '@/platform/desktop';
import { deviceName, systemName } from '@/platform/device';
import { readSecret, writeSecret } from '@/platform/secure-store';

const NAME = 'device_id';

const randomChunk = () => Math.random().toString(36).slice(2, 10);

/** Identifies this device to the server. Kept after sign-out. */
export async function deviceId(): Promise<string> {
  const held = await readSecret(NAME).catch(() => null);
  if (held) return held;
  const made = Array.from({ length: 4 }, randomChunk).join('');
  await writeSecret(NAME, made).catch(() => undefined); // the next sign-in makes a new one
  return made;
}

/** The device's data for a sign-in. */
export async function deviceRecord(): Promise<Record<string, unknown>> {
  if (desktop?.device) return { ...(await desktop.device()) };
  return {
    device: deviceName() || t('settings.deviceSessions'),
    device_id: await deviceId(),
    platform: systemName(),
  };
}
