import { needsDirectionReload } from '@/i18n';
import { bootstrap } from '@/lib/store';

let hasStarted = false;

/** Restores the stored session, once per run. */
export function startSession(): void {
  if (hasStarted) return;
  hasStarted = true;
  void bootstrap();
}

/** Before the first screen, unless the app is about to reload in another direction. */
export function startSessionAhead(): void {
  if (!needsDirectionReload) startSession();
}
