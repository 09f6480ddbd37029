import type {
  MessageKind,
  MessageMediaRecord,
  Reactions,
  SignalRecord,
  TextEntityRecord,
} from '../../src/lib/records';
import type { Chat } from './chat';

/** Private messages are numbered from here, so that they never clash with public ones. */
export const PRIVATE_START = 2 ** 52;
export const isPrivateSeq = (seq: number) => seq >= PRIVATE_START;

export interface Poll {
  options: { id: number; text: string }[];
  votes: Map<string, number[]>;
  multiple: boolean;
  quiz: boolean;
  anonymous: boolean;
  closesAt: number | null;
  closed: boolean;
  correct: number | null;
  explanation: string;
}

export interface Message {
  id: string;
  seq: number;
  rev: number;
  kind: MessageKind;
  text: string;
  ents?: TextEntityRecord[];
  sender: string;
  /** Written with a hidden identity. */
  anonymous: boolean;
  media: MessageMediaRecord | null;
  replyTo: number | null;
  fwd?: { name: string; chat?: string };
  reactions: Reactions;
  poll?: Poll;
  signal?: SignalRecord;
  createdAt: number;
  editedAt: number | null;
  changedAt: number;
  hidden: boolean;
  /** The member whose private thread it belongs to; only on private messages. */
  thread?: string;
  askBot?: boolean;
  /** Mentioned accounts, and how. */
  mentions: Map<string, 'mention' | 'reply'>;
}

export function findMessage(chat: Chat, seq: number): Message | undefined {
  return isPrivateSeq(seq)
    ? chat.privateMessages.find((message) => message.seq === seq)
    : chat.messages[seq - 1];
}
