import type { MeRecord, MessageRecord } from '../../records';

/**
 * The lookbehind skips an @ that follows a letter, digit or underscore, as in an e-mail address.
 */
const HANDLE = /(?<![A-Za-z0-9_])@([A-Za-z][A-Za-z0-9_]{3,31})/g;
const HANDLES_READ = 10;

export function mentionsMe(
  message: Pick<MessageRecord, 'kind' | 'text' | 'sender' | 'mentions_me'>,
  me: Pick<MeRecord, 'id' | 'username'> | null | undefined,
  replySenderId?: string | null,
): boolean {
  if (!me || message.kind === 'deleted' || message.sender?.id === me.id) return false;
  // Even false is final: a reply to the user then doesn't count.
  if (message.mentions_me !== undefined) return message.mentions_me;
  if (replySenderId === me.id) return true;
  if (!me.username) return false;
  const mine = me.username.toLowerCase();
  const seen = new Set<string>();
  for (const [, handle = ''] of (message.text ?? '').matchAll(HANDLE)) {
    seen.add(handle.toLowerCase());
    // Tested before the limit, so the tenth different handle still counts; repeats in any letter
    // case use up nothing.
    if (seen.has(mine)) return true;
    if (seen.size >= HANDLES_READ) return false;
  }
  return false;
}
