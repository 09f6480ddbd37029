import { useRef } from 'react';
import { create } from 'zustand';
import { ApiError } from '@/lib/api-error';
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

/** An approval whose answer was lost has linked the device, and ended the request. */
async function hasLinked({ device_class: kind, label }: DeviceLinkRecord): Promise<boolean> {
  const { devices } = await ask('GET /me/device-links');
  return devices.some((device) => device.device_class === kind && device.label === label);
}

/** Sends a decision. The proof for an approval is made once, unless the server wants another. */
export function useDecision(link: DeviceLinkRecord) {
  const proof = useRef<string>(undefined);
  const send = async (decision: Decision) => {
    if (decision === 'approve') proof.current ??= await localProof(link);
    const signature = decision === 'approve' ? proof.current : undefined;
    await ask('POST /me/device-links/:id', {
      id: link.id,
      body: { decision, ...(signature !== undefined && { signature }) },
    });
  };
  return async (decision: Decision): Promise<void> => {
    try {
      await send(decision);
    } catch (error) {
      if (!(error instanceof ApiError)) throw error;
      if ([403, 409, 410].includes(error.status)) proof.current = undefined;
      const isOver = error.code === 'link_expired';
      if (decision !== 'approve' || !isOver || !(await hasLinked(link))) throw error;
    }
    useDecided.setState(({ ids }) => ({ ids: [...ids, link.id] }));
  };
}
