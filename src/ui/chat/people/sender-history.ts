import { errText } from '@/lib/error-texts';
import type { MessageRecord, Reactions } from '@/lib/records';
import { canOpenUserProfile, fetchSenderHistory } from '@/lib/sender-lookup';
import { subscribeMessageUpdates } from '@/lib/store';
import { toast } from '@/lib/toast';

/** The loaded messages of chosen senders in a chat. */
export interface SenderHistory {
  /** The scope it belongs to. A history with another key is outdated. */
  key: string;
  /** Oldest first. */
  messages: MessageRecord[];
  /** Cursor for the page before this one; undefined if there is none. */
  before?: number;
  loading: boolean;
  failed: boolean;
}

export interface SenderHistoryLoader {
  key: string;
  next: (before?: number) => Promise<void>;
  applyReactions: (seq: number, reactions: Reactions) => void;
  stop: () => void;
}

interface Scope {
  key: string;
  chatId: string;
  senderIds: readonly string[];
  publish: (history: SenderHistory | undefined) => void;
  /** Called when changes may have been missed. The history must be reloaded under another key. */
  onReset: () => void;
}

const revOf = (message: MessageRecord | undefined): number => message?.rev ?? 0;

/** Loads the scope's first page, and from then on keeps what is shown up to date. */
export function startSenderHistory(scope: Scope): SenderHistoryLoader {
  const { key, chatId, senderIds, publish, onReset } = scope;
  /** The newest copies received: a page may be older than a change that arrived before it. */
  const updates = new Map<number, MessageRecord>();
  let current: SenderHistory = { key, messages: [], loading: true, failed: false };
  let isAlive = true;
  let isBusy = false;

  const show = (change: Partial<SenderHistory>) => {
    current = { ...current, ...change };
    publish(current);
  };
  const isChosen = ({ sender }: MessageRecord) =>
    canOpenUserProfile(sender) && senderIds.includes(sender.id);
  const isShown = (message: MessageRecord) =>
    isChosen(message) && message.kind !== 'deleted' && message.kind !== 'system';

  const stop = () => {
    isAlive = false;
    unsubscribe();
  };
  const unsubscribe = subscribeMessageUpdates(
    chatId,
    (message) => {
      if (!isAlive || message.seq === null) return;
      const held = current.messages.find(({ seq }) => seq === message.seq);
      const known = updates.get(message.seq);
      if (!held && !known && !isChosen(message)) return;
      if (revOf(message) < Math.max(revOf(held), revOf(known))) return;
      updates.set(message.seq, message);
      if (!held) return;
      const messages = isShown(message)
        ? current.messages.map((one) => (one === held ? message : one))
        : current.messages.filter((one) => one !== held);
      show({ messages });
    },
    () => {
      if (!isAlive) return;
      stop();
      publish(undefined);
      onReset();
    },
  );

  async function next(before?: number): Promise<void> {
    if (!isAlive || isBusy || (before !== undefined && before !== current.before)) return;
    isBusy = true;
    show({ loading: true, failed: false });
    try {
      const page = await fetchSenderHistory(chatId, senderIds, before);
      if (!isAlive) return;
      const held = new Set(current.messages.map(({ id }) => id));
      const older = page.messages
        .map((message) => {
          const update = updates.get(message.seq ?? 0);
          return update && revOf(update) >= revOf(message) ? update : message;
        })
        .filter((message) => !held.has(message.id) && isShown(message));
      show({ messages: [...older, ...current.messages], before: page.before, loading: false });
    } catch (error) {
      if (!isAlive) return;
      show({ loading: false, failed: true });
      toast(errText(error), 'err');
    } finally {
      isBusy = false;
    }
  }

  const applyReactions = (seq: number, reactions: Reactions) => {
    if (!isAlive) return;
    const apply = (one: MessageRecord) => (one.seq === seq ? { ...one, reactions } : one);
    show({ messages: current.messages.map(apply) });
  };

  void next();
  return { key, next, applyReactions, stop };
}
