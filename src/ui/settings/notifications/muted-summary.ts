import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';

/** The chats that a row mutes together. */
export type ChatSort = 'all' | 'groups' | 'channels';

const isOf = ({ kind, format }: ChatRecord, sort: ChatSort): boolean =>
  sort === 'all' ||
  (sort === 'channels' ? format === 'channel' : format !== 'channel' && kind !== 'dm');

/** Leaves out the user's saved messages, which cause no notifications. */
export const chatsOf = (chats: Readonly<Record<string, ChatRecord>>, sort: ChatSort) =>
  Object.values(chats).filter((chat) => !!chat.role && chat.kind !== 'saved' && isOf(chat, sort));

export function mutedSummary(count: number, muted: number): string {
  if (count === 0) return t('settings.noChatsNotifications');
  if (muted === 0) return t('settings.notificationsOnNotifications');
  if (muted === count) return t('settings.allMutedNotifications');
  return t('settings.ofMutedNotifications', { arg1: muted, length: count });
}
