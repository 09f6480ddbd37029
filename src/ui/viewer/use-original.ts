import { useEffect, useState } from 'react';
import type { ChatRecord } from '@/lib/records';
import {
  canDownloadOriginal,
  originalDeadline,
  originalInWindow,
  type OriginalSource,
  useOriginalDeadline,
} from '@/lib/share/original';

interface Known {
  /** The account and file that the answer is about. */
  of: string;
  deadline: number | null;
}

/** Whether the original of this file can be downloaded now. `source`: null for no file. */
export function useOriginal(
  source: OriginalSource | null,
  chat: ChatRecord | undefined,
  myId: string | undefined,
): boolean {
  const isPossible = source !== null && !!myId && canDownloadOriginal(chat, source);
  const wanted = isPossible ? JSON.stringify([myId, source]) : null;
  const [known, setKnown] = useState<Known | null>(null);
  useEffect(() => {
    if (wanted === null) return undefined;
    let isCurrent = true;
    const [account, file] = JSON.parse(wanted) as [string, OriginalSource];
    const keep = (deadline: number | null) => {
      if (isCurrent) setKnown({ of: wanted, deadline });
    };
    originalDeadline(file, account).then(keep, () => keep(null));
    return () => {
      isCurrent = false;
    };
  }, [wanted]);
  const deadline = wanted !== null && known?.of === wanted ? known.deadline : null;
  useOriginalDeadline(deadline);
  return originalInWindow(deadline);
}
