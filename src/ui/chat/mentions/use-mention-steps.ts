/*
 * Moves the timeline from one mention to another, forwards through the unread ones or backwards
 * through all of them. Both directions find a `seq` first and then jump to it, inside a shared
 * guard that lets one step run at a time. The last mention reached is remembered, and the next
 * step back starts from there.
 */
import { useRef, useState } from 'react';
import { errText } from '@/lib/error-texts';
import type { MessageRecord } from '@/lib/records';
import { fetchChatMentions, markMentionsRead, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import type { ReadingByKeys } from '../reading-by-keys';
import type { Viewport } from '../viewport';

interface MentionSteps {
  chatId: string;
  viewport: Viewport;
  jumpTo: ReadingByKeys['jumpTo'];
  /** Whether the timeline would show a message. */
  isShown: (message: MessageRecord) => boolean;
}

/** Steps through the messages that mention the user. */
export function useMentionSteps({ chatId, viewport, jumpTo, isShown }: MentionSteps) {
  const [isBusy, setBusy] = useState(false);
  // A ref changes at once, while `isBusy` changes only with the next render. Two quick presses
  // would both still read `isBusy` as false.
  const isStepping = useRef(false);
  /** The mention reached last. */
  const reached = useRef<number>(undefined);

  // Remembers the mention only if the jump arrived, so after a failed jump `previous` searches
  // from the same place again. Without a `seq` there is nothing to do.
  async function reach(seq: number | null | undefined): Promise<void> {
    if (seq != null && (await jumpTo(seq, true))) reached.current = seq;
  }

  // The `catch` covers both the search and the jump, so the two flags are reset after an error as
  // well.
  async function step(find: () => Promise<number | null | undefined>): Promise<void> {
    if (isStepping.current) return;
    isStepping.current = true;
    setBusy(true);
    await find()
      .then(reach)
      .catch((error: unknown) => toast(errText(error), 'err'));
    isStepping.current = false;
    setBusy(false);
  }

  const next = () =>
    step(async () => {
      const { msgs, unreadMentionSeqs } = useStore.getState();
      const known = unreadMentionSeqs[chatId] ?? [];
      // The server is asked only if the store knows no unread mentions.
      const unread =
        known.length > 0
          ? known
          : (await fetchChatMentions(chatId, { limit: 1, unread: true })).unread_seqs;
      // Mentions by hidden people can't be reached, so they are marked as read.
      const unseen = (msgs[chatId] ?? [])
        .filter((message) => !isShown(message))
        .flatMap(({ seq }) => (seq !== null && unread.includes(seq) ? [seq] : []));
      if (unseen.length > 0) void markMentionsRead(chatId, { seqs: unseen });
      // With 5, 9 and 12 unread and 5 hidden, 5 is marked as read and the jump goes to 9. If none
      // is left, the result is undefined and no jump starts.
      return unread.find((seq) => !unseen.includes(seq));
    });
  const previous = () =>
    step(async () => {
      const before = reached.current ?? viewport.getOrigin() ?? undefined;
      return (await fetchChatMentions(chatId, { limit: 1, before })).messages[0]?.seq;
    });
  return {
    isBusy,
    next,
    previous,
    /** Jumps to a mention that the user has picked. Steps continue from there. */
    goTo: (seq: number) => {
      reached.current = seq;
      void jumpTo(seq);
    },
  };
}

export type MentionStepper = ReturnType<typeof useMentionSteps>;
