import type { PrivateRequestQueueRecord } from '@/lib/private-requests';
import type { MessageRecord, RequestMessageRecord } from '@/lib/records';

/** A text of a request, as the chat's own bubbles draw messages. */
export interface ThreadRow {
  message: MessageRecord;
  /** It has not reached the server: what waits on the device. */
  outbox?: PrivateRequestQueueRecord;
}

type Writer = Pick<MessageRecord['sender'], 'id' | 'name'>;
type Text = Pick<MessageRecord, 'id' | 'text' | 'created_at' | 'hidden' | 'status'>;

const messageOf = (writer: Writer, text: Text): MessageRecord => ({
  ...text,
  seq: null,
  kind: 'text',
  sender: { id: writer.id, name: writer.name, role: 'member', title: '' },
  media: null,
  reply_to: null,
  reply_preview: null,
  reactions: {},
  edited_at: null,
});

/** What the server has, then what is still on its way there. */
export function threadRows(
  writer: Writer,
  messages: readonly RequestMessageRecord[],
  queue: readonly PrivateRequestQueueRecord[] = [],
): ThreadRow[] {
  const sent = messages.map(({ id, text, created_at, hidden }) => ({
    message: messageOf(writer, { id, text, created_at, hidden }),
  }));
  const waiting = queue
    .filter((entry) => !messages.some(({ id }) => id === entry.id))
    .map((entry) => ({
      message: messageOf(writer, {
        id: entry.id,
        text: entry.text,
        created_at: entry.createdAt,
        status: entry.status === 'failed' ? 'failed' : 'pending',
      }),
      outbox: entry,
    }));
  return [...sent, ...waiting];
}
