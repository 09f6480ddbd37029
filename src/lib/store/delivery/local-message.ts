import { dateNow } from '@/platform/time';
import { outboxAll } from '../../db';
import { randomDigits } from '../../outgoing-copies';
import type { MessageRecord } from '../../records';
import { state } from '../state';
import { mergeMessages } from '../window/window-merge';
import { notePostable } from './posting';

const newMessageId = () => `m_${dateNow().toString(36)}${randomDigits(8)}`;

let lastWrittenAt = 0;

/** Later than all waiting messages, even if the clock was set back: they are sent in this order. */
function writtenNow(): number {
  const waitingSince = outboxAll().at(-1)?.created_at ?? 0;
  lastWrittenAt = Math.max(dateNow(), lastWrittenAt + 1, waitingSince + 1);
  return lastWrittenAt;
}

/** A new message of the user as this device shows it until the server has accepted it. */
export function localMessage(chatId: string, fields: Partial<MessageRecord>): MessageRecord {
  const { me, chats } = state();
  const chat = chats[chatId];
  const id = newMessageId();
  notePostable(id);
  return {
    seq: null,
    id,
    sender: {
      id: me?.id ?? '',
      name: me?.name ?? '',
      title: chat?.my_title ?? '',
      role: chat?.role ?? 'member',
    },
    kind: 'text',
    text: '',
    media: null,
    reply_to: null,
    reply_preview: null,
    reactions: {},
    created_at: writtenNow(),
    edited_at: null,
    status: 'pending',
    ...fields,
  };
}

/** The message as the chat's window shows it, accepted or not. */
export const shownMessage = (chatId: string, id: string): MessageRecord | undefined =>
  state().msgs[chatId]?.findLast((message) => message.id === id);

/** Changes a shown unsent message. Does nothing if it isn't shown or has been accepted. */
export function changeUnsent(chatId: string, id: string, change: Partial<MessageRecord>): void {
  const shown = shownMessage(chatId, id);
  if (shown?.seq === null) mergeMessages(chatId, [{ ...shown, ...change }]);
}
