/** Code that comes with its first use. After an update the server may no longer have what an open page asks for. */
import { hasNetwork } from '@/platform/network';
import { canReload, reloadPage } from '@/platform/reload';
import { ApiError } from './api-error';
import { flushWrites, isTextKept } from './db';
import { useStore } from './store';

/** Why code hasn't come: without a connection, that is the reason. */
export const missingCode = (error: unknown): unknown =>
  hasNetwork() && useStore.getState().online ? error : new ApiError(0, 'offline');

/** By then the page has gone, unless the user chose to keep it. */
const LEAVING_MS = 3_000;

/** Loads the page anew, and its newest code with it; without a connection it stays. */
export async function renewPage(): Promise<void> {
  if (!(await canReload())) return;
  await flushWrites().catch(() => undefined);
  reloadPage(isTextKept);
  await new Promise((resolve) => setTimeout(resolve, LEAVING_MS));
}
