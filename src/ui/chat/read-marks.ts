/*
 * Gathers the highest sequence number and the mentions that were seen, and passes them to the
 * store in spaced reports. `note` collects and starts the timer, `report` empties the collection
 * and sends it, and `stop` discards what still waits.
 */
import { markMentionsRead, markRead, useStore } from '@/lib/store';
import { steadyNow } from '@/platform/time';

/** Shortest time between two reports. */
const REPORT_GAP_MS = 300;

/** Tells the store what was read, throttled. `mayReport` is checked again before each report. */
export function createReadMarks(chatId: string, mayReport: () => boolean) {
  let seq = 0;
  let mentions = new Set<number>();
  /** Mentions reported as read, except those whose report failed. */
  const reported = new Set<number>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let reportedAt = 0;

  const drop = () => {
    seq = 0;
    mentions = new Set();
  };

  async function reportMentions(seqs: number[]): Promise<void> {
    seqs.forEach((one) => reported.add(one));
    let unread: readonly number[] = seqs;
    try {
      await markMentionsRead(chatId, { seqs });
      unread = useStore.getState().unreadMentionSeqs[chatId] ?? [];
    } finally {
      // Mentions that are still unread can be noted again. After a failed call `unread` is still
      // `seqs`, so all of them are released.
      for (const one of seqs) if (unread.includes(one)) reported.delete(one);
    }
  }

  function report(): void {
    timer = undefined;
    const readTo = seq;
    const seen = [...mentions].filter((one) => !reported.has(one));
    // Emptied before the check: what was noted while reporting isn't allowed is dropped, not sent
    // later.
    drop();
    if (!mayReport()) return;
    reportedAt = steadyNow();
    if (readTo > 0) markRead(chatId, readTo);
    if (seen.length > 0) void reportMentions(seen).catch(() => undefined);
  }

  return {
    note(publicSeq: number, unreadMentions: readonly number[]) {
      seq = Math.max(seq, publicSeq);
      for (const one of unreadMentions) if (!reported.has(one)) mentions.add(one);
      if (timer !== undefined || (seq === 0 && mentions.size === 0)) return;
      // If the last report was 100 ms ago, this waits 200 ms; after 300 ms or more it waits 0.
      timer = setTimeout(report, Math.max(0, REPORT_GAP_MS - (steadyNow() - reportedAt)));
    },
    drop,
    stop() {
      clearTimeout(timer);
      timer = undefined;
      drop();
    },
  };
}
