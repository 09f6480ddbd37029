import { t } from '@/i18n';
import { groupLabel } from '@/i18n/community';
import { inOnePiece, labelled } from '@/i18n/format';
import { localizePreview, storedMediaPreview } from '@/i18n/server';
import { cutText, inOneLine } from '@/i18n/text';
import { desktop, isDesktop } from '@/platform/desktop';
import { getToken } from '../../api';
import { isProtectedChat } from '../../private-messages';
import type { ChatRecord } from '../../records';
import { queueRead } from '../chats/read-receipts';
import type { AcceptedMessage } from '../window/window-arrivals';
import type { LiveBatch } from './live-batch';
import { stampChange } from './live-stamps';

/** A chat's newest message, as the chat list shows it. */
export interface ChatPreview {
  seq: number;
  rev?: number;
  preview: string;
  sender: string;
  sender_id: string;
  at: number;
}

/** The preview of a message from the chat's own socket. The account socket may still correct it. */
export const previewOf = ({ sender, ...message }: AcceptedMessage): ChatPreview => ({
  seq: message.seq,
  preview: message.hidden ? '' : (storedMediaPreview(message.kind) ?? message.text),
  sender: sender?.title || sender?.name || '',
  sender_id: sender?.id ?? '',
  at: message.created_at,
});

/** Which socket announced the message: the account's, or the chat's own with all of it. */
export type PreviewSource = 'account' | 'chat';

/** The chat with a new preview; null if the event isn't newer than the held one. */
export function withNewest(
  chat: ChatRecord,
  event: ChatPreview,
  source: PreviewSource,
  myId: string | undefined,
): ChatRecord | null {
  const { seq } = event;
  if (seq < chat.last_seq) return null;
  if (seq === chat.last_seq) {
    if (source === 'chat') return null;
    if (chat.preview_rev != null && (event.rev ?? -1) < chat.preview_rev) return null;
  }
  // A message that the user wrote on another device counts as read, unless unread ones precede it.
  const isReadOn = event.sender_id === myId && seq === chat.last_read_seq + 1;
  const last_read_seq = isReadOn ? seq : chat.last_read_seq;
  return {
    ...chat,
    last_seq: seq,
    last_text: event.preview,
    last_sender: event.sender,
    preview_rev: event.rev,
    last_at: event.at,
    last_read_seq,
    unread: Math.max(0, seq - last_read_seq),
  };
}

const deservesNotice = (chat: ChatRecord, event: ChatPreview, myId: string | undefined): boolean =>
  event.seq > chat.last_seq && event.sender_id !== myId && !chat.muted && !chat.notify_only?.length;

/** "Ann: hello". Name and text each keep their writing direction. */
const previewLine = ({ sender, preview }: ChatPreview, most: number): string =>
  labelled(inOnePiece(sender), inOnePiece(cutText(inOneLine(localizePreview(preview)), most)));

async function notifyDesktop(chat: ChatRecord, event: ChatPreview): Promise<void> {
  const body = isProtectedChat(chat, chat.id)
    ? t('chat.insights.messagesId')
    : previewLine(event, 120);
  try {
    await desktop?.notify?.(
      groupLabel(chat.title, chat.brand),
      body,
      `/chat/${encodeURIComponent(chat.id)}`,
    );
  } catch {
    // the chat list shows it too
  }
}

/** Updates a chat's preview. Returns the notice to show inside the app, if any. */
export function applyPreview(
  batch: LiveBatch,
  chat: ChatRecord,
  event: ChatPreview,
  source: PreviewSource,
): string | undefined {
  const myId = batch.before.me?.id;
  const next = withNewest(chat, event, source, myId);
  if (!next) return undefined;
  const token = getToken();
  if (token !== null && next.last_read_seq > chat.last_read_seq) {
    queueRead(chat.id, next.last_read_seq, token);
  }
  batch.setChat(next);
  stampChange(chat.id, 'preview');

  if (!deservesNotice(chat, event, myId)) return undefined;
  if (isDesktop) void notifyDesktop(chat, event);
  if (source === 'chat' || chat.id === batch.before.openChatId) return undefined;
  return `${inOnePiece(groupLabel(chat.title, chat.brand))} · ${previewLine(event, 70)}`;
}
