import { useRef } from 'react';
import { create } from 'zustand';
import { ApiError, path } from '@/lib/api';
import { ask } from '@/lib/ask';
import { localProof } from '@/lib/device-link';
import type { DeviceLinkRecord } from '@/lib/records';

export type Decision = 'approve' | 'reject';

const useDecided = create<{ ids: readonly string[] }>()(() => ({ ids: [] }));

/** Those that still wait: a list that was loaded before a decision has the others too. */
export function useUndecided<Request extends { id: string }>(
  requests: readonly Request[],
): readonly Request[] {
  const ids = useDecided((state) => state.ids);
  return requests.filter(({ id }) => !ids.includes(id));
}

/** Sends a decision. The proof for an approval is made once, unless the server wants another. */
export function useDecision(link: DeviceLinkRecord) {
  const proof = useRef<string>(undefined);
  return async (decision: Decision): Promise<void> => {
    if (decision === 'approve') proof.current ??= await localProof(link);
    const signature = decision === 'approve' ? proof.current : undefined;
    try {
      await ask('POST', path`/me/device-links/${link.id}`, {
        decision,
        ...(signature !== undefined && { signature }),
      });
      useDecided.setState(({ ids }) => ({ ids: [...ids, link.id] }));
    } catch (error) {
      if (error instanceof ApiError && [403, 409, 410].includes(error.status))
        proof.current = undefined;
      throw error;
    }
  };
}
