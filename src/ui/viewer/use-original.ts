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
  /** Which file of whose account it is about. */
  of: string;
  deadline: number | null;
}

/** Whether the file in front can be had in its original size just now; null asks about none. */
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
