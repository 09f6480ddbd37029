import { useState } from 'react';
import { toast } from '@/lib/toast';
import { useChanges } from '../kit';
import { undecided } from './decided';

interface Decisions {
  /** The decision about an item that is being sent. */
  running: (id: string) => string | null;
  /** `notice` tells the result. */
  decide: (id: string, decision: string, notice: string, send: () => Promise<unknown>) => void;
}

/**
 * For a list in which each item waits for one decision. A decided item leaves at once. Then the
 * list is loaded again, after a failure too, since other staff may have been faster.
 */
export function useDecisions(leave: (id: string) => void, reload: () => void): Decisions {
  const [changing, change] = useChanges();
  const [decisions, setDecisions] = useState<Readonly<Record<string, string>>>({});
  return {
    running: (id) => (changing.has(id) ? (decisions[id] ?? null) : null),
    decide: (id, decision, notice, send) =>
      void change(
        id,
        () => {
          setDecisions((all) => ({ ...all, [id]: decision }));
          return send();
        },
        {
          done: (_, stays) => {
            if (stays()) toast(notice);
            leave(id);
            reload();
          },
          failed: undecided(reload),
        },
      ),
  };
}
