/** Records as the server sends them; a test names only what matters to it. */
import type { ChatRecord, MessageRecord } from '@/lib/records';

export const aPerson = (name: string) => ({
  id: `u_${name}`,
  name,
  title: '',
  role: 'member' as const,
});

/** Accepted messages are a minute apart, in the order of their numbers. */
export function aMessage(fields: Partial<MessageRecord> = {}): MessageRecord {
  const seq = fields.seq === undefined ? 1 : fields.seq;
  return {
    id: `m_${seq}`,
    seq,
    kind: 'text',
    text: `text ${seq}`,
    sender: aPerson('ann'),
    media: null,
    reply_to: null,
    reply_preview: null,
    reactions: {},
    created_at: (seq ?? 1_000) * 60_000,
    edited_at: null,
    ...fields,
  };
}

export const aChat = (fields: Partial<ChatRecord> = {}): ChatRecord => ({
  id: 'lobby',
  kind: 'group',
  format: 'group',
  title: 'Lobby',
  role: 'member',
  last_seq: 0,
  last_read_seq: 0,
  cleared_seq: 0,
  unread: 0,
  unread_mentions: 0,
  last_at: 0,
  last_text: '',
  last_sender: '',
  muted: false,
  mute: null,
  notify_only: null,
  pinned: false,
  member_count: 2,
  room: null,
  ...fields,
});
