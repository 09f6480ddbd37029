import { SHARE } from '@/lib/api';
import { router } from '@/lib/navigation';
import { plainScreen } from '@/lib/screens';
import { sessionMap } from '@/lib/store/session/session-memory';

export interface QrLink {
  /** What the code says. */
  url: string;
  title?: string;
  sub?: string;
}

/** Those that the app itself has opened, by their address. */
const opened = sessionMap<string, QrLink>();

export function openQr(link: QrLink): void {
  opened.set(link.url, link);
  router.push(plainScreen('qr', { url: link.url }));
}

/** What may be shown: whoever comes by a link from elsewhere gets addresses of the platform's own site, and no words. */
export function qrLink(url: string): QrLink | undefined {
  const isOwn = url.startsWith(`${SHARE}/`) && /^[!-~]+$/.test(url);
  return opened.get(url) ?? (isOwn ? { url } : undefined);
}
