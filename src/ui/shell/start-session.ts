import { needsDirectionReload } from '@/i18n';
import { bootstrap } from '@/lib/store';

let hasStarted = false;

/** Brings back the session that the device remembers, once in a run. */
export function startSession(): void {
  if (hasStarted) return;
  hasStarted = true;
  void bootstrap();
}

/** Before the first screen; not when the app is about to open again in another direction. */
export function startSessionAhead(): void {
  if (!needsDirectionReload) startSession();
}
