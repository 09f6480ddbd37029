import { useState } from 'react';

/** Counts the openings. Use it as a key to reset a form each time it opens. */
export function useOpenings(open: boolean): number {
  const [{ count, isOpen }, set] = useState({ count: 0, isOpen: false });
  if (open !== isOpen) set({ count: count + Number(open), isOpen: open });
  return count;
}
