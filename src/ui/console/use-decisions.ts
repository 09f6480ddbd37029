import { useState } from 'react';
import { toast } from '@/lib/toast';
import { useChanges } from '../kit';
import { undecided } from './decided';

interface Decisions {
  /** Which decision about an item is on its way. */
  running: (id: string) => string | null;
  /** `notice` tells what has come of it. */
  decide: (id: string, decision: string, notice: string, send: () => Promise<unknown>) => void;
}

/**
 * For a list in which each item waits for one decision. What is decided leaves at once; after that, and after a
 * failure too, the list is loaded anew: somebody else of the staff may have been faster.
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
