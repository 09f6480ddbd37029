import { BRAND } from '@/lib/brand';

const { instagramMessages, messenger } = BRAND.elsewhere;

/** The address that opens a conversation with our account on a platform; null if there is none. */
export function inboxUrl(platform: string, inbox: string): string | null {
  if (inbox === '') return null;
  const name = encodeURIComponent(inbox);
  if (platform === 'instagram') return `${instagramMessages}/m/${name}`;
  return platform.startsWith('facebook') ? `${messenger}/${name}` : null;
}
