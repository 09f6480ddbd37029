import { SHARE } from '@/lib/api';
import { router } from '@/lib/navigation';
import { plainScreen } from '@/lib/screens';
import { sessionMap } from '@/lib/store/session/session-memory';

export interface QrLink {
  /** The text in the code. */
  url: string;
  title?: string;
  sub?: string;
}

/** The codes that the app itself has opened, by URL. */
const opened = sessionMap<string, QrLink>();

export function openQr(link: QrLink): void {
  opened.set(link.url, link);
  router.push(plainScreen('qr', { url: link.url }));
}

/** The code to show. Links from outside may only show URLs of the platform's site, no texts. */
export function qrLink(url: string): QrLink | undefined {
  const isOwn = url.startsWith(`${SHARE}/`) && /^[!-~]+$/.test(url);
  return opened.get(url) ?? (isOwn ? { url } : undefined);
}
