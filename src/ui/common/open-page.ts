import { sessionMap } from '@/lib/store/session/session-memory';
import { openScreen } from './open-screen';

type PageKind = 'brand' | 'academy';

const names = sessionMap<string, string>();

/** Opens the page of a company or academy, and passes its name so that it shows at once. */
export function openPage(kind: PageKind, { handle, name }: { handle: string; name: string }): void {
  names.set(`${kind}/${handle}`, name);
  openScreen(kind, handle);
}

/** The name that was passed when the page was opened. */
export const pageName = (kind: PageKind, handle: string | undefined): string | undefined =>
  names.get(`${kind}/${handle}`);
