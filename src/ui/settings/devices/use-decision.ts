/*
 * Sends the user's decision on a link request and remembers which requests were decided. If the
 * outcome of sending is in doubt, it is worked out by comparing the lists from before and after.
 * Only a decision that went through reaches the shared store, from which lists filter their
 * requests.
 */
import { useRef } from 'react';
import { create } from 'zustand';
import { ApiError } from '@/lib/api-error';
import { decidedBefore } from '@/lib/deeds';
import { localProof } from '@/lib/device-link';
import { once } from '@/lib/doubt';
import type { DeviceLinkRecord } from '@/lib/records';
import { loadDevices } from './load-devices';

export type Decision = 'approve' | 'reject';

/**
 * Lives outside the components, so the screen that decides and the screen that lists share it. Ids
 * are only added.
 */
const useDecided = create<{ ids: readonly string[] }>()(() => ({ ids: [] }));

/** Leaves out decided requests, which a list that was loaded earlier still has. */
export function useUndecided<Request extends { id: string }>(
  requests: readonly Request[],
): readonly Request[] {
  const ids = useDecided((state) => state.ids);
  return requests.filter(({ id }) => !ids.includes(id));
}

const expired = () => new ApiError(410, 'link_expired');

const sendDecision = (
  { id, device_class: sort, label }: DeviceLinkRecord,
  body: { decision: Decision; signature?: string },
) =>
  once(
    'POST /me/device-links/:id',
    { id, body },
    {
      about: id,
      before: loadDevices,
      made: async (before) => {
        const { requests, devices } = await loadDevices();
        const isIt = (request: { id: string }) => request.id === id;
        // Still waiting, so the decision had no effect.
        if (requests.some(isIt)) return null;
        if (!before.requests.some(isIt)) return expired(); // another device may have approved it
        const linked = (all: typeof devices) =>
          all.filter((one) => one.device_class === sort && one.label === label).length;
        // Devices are matched by class and label, so only the count can tell: from 0 to 1 means
        // that this one was linked.
        const isLinked = linked(devices) > linked(before.devices);
        if (isLinked === (body.decision === 'approve')) return true;
        // The outcome is the opposite of what was asked: linked despite a rejection, or gone
        // without being linked despite an approval.
        return isLinked ? decidedBefore() : expired();
      },
    },
  );

/** Sends a decision. The proof for an approval is reused, unless the server rejects it. */
export function useDecision(link: DeviceLinkRecord) {
  const proof = useRef<string>(undefined);
  return async (decision: Decision): Promise<void> => {
    if (decision === 'approve') proof.current ??= await localProof(link);
    const signature = decision === 'approve' ? proof.current : undefined;
    try {
      await sendDecision(link, { decision, ...(signature !== undefined && { signature }) });
    } catch (error) {
      // The next approval then makes a new proof. After other errors, such as a lost connection, a
      // retry sends the same one.
      if (error instanceof ApiError && [403, 409, 410].includes(error.status)) {
        proof.current = undefined;
      }
      throw error;
    }
    useDecided.setState(({ ids }) => ({ ids: [...ids, link.id] }));
  };
}
