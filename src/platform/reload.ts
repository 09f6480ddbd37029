import { reloadAppAsync } from 'expo';

/**
 * Without a connection or a working server, a reload would show an error page instead of the app.
 */
export const canReload = (): Promise<boolean> =>
  fetch(location.href, { method: 'HEAD', cache: 'no-store' }).then(
    ({ status }) => status < 500,
    () => false,
  );

const PATIENCE_MS = 5_000;
const SCRIPTS = /"(\/_expo\/static\/js\/[^"]+)"/g;

/** Whether the server now has another build. The running one's files may be gone. */
export async function isOutdated(): Promise<boolean> {
  const call = new AbortController();
  setTimeout(() => call.abort(), PATIENCE_MS);
  const options = { cache: 'no-store', signal: call.signal } as const;
  const answer = await fetch(location.href, options).catch(() => null);
  const page = (await answer?.text().catch(() => '')) ?? '';
  return Array.from(page.matchAll(SCRIPTS)).some(
    ([, address]) => !document.querySelector(`script[src="${address}"]`),
  );
}

const typedInto = new WeakSet<EventTarget>();
addEventListener('input', ({ target }) => target && typedInto.add(target), true);

/** Reloads the page. The browser asks first if typed text that isn't stored would be lost. */
export function reloadPage(isKept: (text: string) => boolean): void {
  const fields = document.querySelectorAll<HTMLInputElement>('input, textarea');
  const isLost = (field: HTMLInputElement) =>
    typedInto.has(field) && field.value !== '' && !isKept(field.value);
  if (Array.from(fields).some(isLost)) {
    addEventListener('beforeunload', (event) => event.preventDefault(), { once: true });
  }
  location.reload();
}

/** Reloads the page. Only phones use the reason. */
export async function reloadApp(reason: string): Promise<void> {
  if (!(await canReload())) throw new Error('no connection');
  await reloadAppAsync(reason);
}
