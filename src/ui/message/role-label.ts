import { t } from '@/i18n';
import type { Role } from '@/lib/records';

/** What stands beside a sender's name: a title of their own, or what they are in the chat. */
export function roleLabel(role: Role | null | undefined, title?: string | null): string {
  if (title) return title;
  if (role === 'owner') return t('chat.info.ownerId');
  return role === 'admin' ? t('chat.info.adminId') : '';
}
