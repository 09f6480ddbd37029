import { reloadAppAsync } from 'expo';

/** Without a connection the browser would put its own error page in the app's place. */
export const canReload = (): Promise<boolean> =>
  fetch(location.href, { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  );

/** Loads the page again. The reason is for phones. */
export async function reloadApp(reason: string): Promise<void> {
  if (!(await canReload())) throw new Error('no connection');
  await reloadAppAsync(reason);
}
