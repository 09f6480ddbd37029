import { t } from '@/i18n';
import type { Role } from '@/lib/records';

/** The label beside a sender's name: their own title, or their role in the chat. */
export function roleLabel(role: Role | null | undefined, title?: string | null): string {
  if (title) return title;
  if (role === 'owner') return t('chat.info.ownerId');
  return role === 'admin' ? t('chat.info.adminId') : '';
}
