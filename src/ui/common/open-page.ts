import { sessionMap } from '@/lib/store/session/session-memory';
import { openScreen } from './open-screen';

type PageKind = 'brand' | 'academy';

const names = sessionMap<string, string>();

/** To the page of a company or an academy, which has its name from the first picture on. */
export function openPage(kind: PageKind, { handle, name }: { handle: string; name: string }): void {
  names.set(`${kind}/${handle}`, name);
  openScreen(kind, handle);
}

/** The name under which somebody has come to a page. */
export const pageName = (kind: PageKind, handle: string | undefined): string | undefined =>
  names.get(`${kind}/${handle}`);
