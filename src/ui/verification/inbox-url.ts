import { BRAND } from '@/lib/brand';

const { instagramMessages, messenger } = BRAND.elsewhere;

/** Where a conversation with our account on a platform begins; null where no address leads there. */
export function inboxUrl(platform: string, inbox: string): string | null {
  if (inbox === '') return null;
  const name = encodeURIComponent(inbox);
  if (platform === 'instagram') return `${instagramMessages}/m/${name}`;
  return platform.startsWith('facebook') ? `${messenger}/${name}` : null;
}
