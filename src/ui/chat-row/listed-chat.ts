/** The texts of a chat's row in lists. */
import { t } from '@/i18n';
import { labelled } from '@/i18n/format';
import {
  chatTitle,
  isSupportSystemText,
  localizeDisplayName,
  localizePreview,
} from '@/i18n/server';
import { inOneLine } from '@/i18n/text';
import type { ChatRecord } from '@/lib/records';
import { normalizeText } from '../kit/text/text-analysis';

/** The fields that a row shows. Made-up chats have only the first few. */
export type ListedChat = Pick<ChatRecord, 'id' | 'kind' | 'title'> &
  Partial<
    Pick<
      ChatRecord,
      | 'avatar'
      | 'muted'
      | 'pinned'
      | 'unread'
      | 'unread_mentions'
      | 'last_text'
      | 'last_sender'
      | 'last_at'
      | 'last_seq'
      | 'cleared_seq'
      | 'format'
      | 'official'
      | 'parent'
      | 'support'
    >
  > & {
    room?: Pick<NonNullable<ChatRecord['room']>, 'live'> | null;
    brand?: { name: string; verified?: boolean } | null;
  };

/** A chat's name in lists. A support chat has the other person's name. */
export const listedTitle = (chat: ListedChat): string =>
  chat.support
    ? localizeDisplayName(chat.support.peer.name)
    : chatTitle(chat as Parameters<typeof chatTitle>[0]);

export function previewOf(chat: ListedChat, academy?: string | null): string {
  const { last_text: text, last_seq: last = 0, cleared_seq: cleared = 0 } = chat;
  if (text) return inOneLine(localizePreview(text));
  if (chat.kind === 'saved') return t('chats.yourNotesAndForwardedMessagesChats');
  // The last message was deleted, or is private and so not stored: the chat isn't empty.
  if (last > cleared) return '';
  return academy || t('chats.noMessagesYetChats');
}

/** The sender of the last message; '' if it doesn't matter or the title already names them. */
export function senderOf(chat: ListedChat): string {
  const { kind, format, last_text: text, last_sender: sender } = chat;
  if (!text || !sender || format === 'channel' || kind === 'saved') return '';
  if (kind === 'support' && isSupportSystemText(text)) return '';
  const name = localizeDisplayName(sender);
  return name === listedTitle(chat) ? '' : normalizeText(labelled(name, ''));
}
