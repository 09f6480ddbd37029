/*
 * Sends the forward request together with a test that recognises the resulting copy by its forward
 * mark, kind, text and file.
 */
import { once } from '@/lib/doubt';
import { posted } from '@/lib/posted';
import type { MessageRecord } from '@/lib/records';

/**
 * The url stands in for a missing key. Without media both sides are undefined and therefore match.
 */
const fileOf = ({ media }: MessageRecord) => media?.key ?? media?.url;

/** Forwards a message from one chat to another. */
export const forwardMessage = (chatId: string, fromId: string, message: MessageRecord) =>
  once(
    'POST /chats/:id/forward',
    { id: chatId, body: { from: fromId, seq: message.seq! } },
    posted(
      `${fromId} ${message.seq}`,
      chatId,
      (copy) =>
        !!copy.fwd &&
        copy.kind === message.kind &&
        copy.text === message.text &&
        fileOf(copy) === fileOf(message),
      { light: true },
    ),
  );
