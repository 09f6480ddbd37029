import type { PrivateRequestQueueRecord } from '@/lib/private-requests';
import type { MessageRecord, RequestMessageRecord } from '@/lib/records';

/** A text of a request, in the form that chat bubbles need. */
export interface ThreadRow {
  message: MessageRecord;
  /** Set if the text hasn't reached the server. */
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

/** The texts that the server has, then the unsent ones. */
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
