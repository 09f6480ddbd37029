/** Code that is loaded on first use. After an update, the server may not have the old files. */
import { hasNetwork } from '@/platform/network';
import { canReload, reloadPage } from '@/platform/reload';
import { ApiError } from './api-error';
import { flushWrites, isTextKept } from './db';
import { useStore } from './store';

/** The reason why code failed to load: "offline" if there is no connection. */
export const missingCode = (error: unknown): unknown =>
  hasNetwork() && useStore.getState().online ? error : new ApiError(0, 'offline');

/** Longest time for the browser to leave the page, unless the user chooses to stay. */
const LEAVING_MS = 3_000;

/** Reloads the page to get its newest code. Offline, it stays. */
export async function renewPage(): Promise<void> {
  if (!(await canReload())) return;
  await flushWrites().catch(() => undefined);
  reloadPage(isTextKept);
  await new Promise((resolve) => setTimeout(resolve, LEAVING_MS));
}
