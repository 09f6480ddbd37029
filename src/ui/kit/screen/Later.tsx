import { type ReactNode, useDeferredValue } from 'react';

/** What is out of sight when it comes: it is drawn after the rest, in pieces that hold nobody up. */
export function Later({ children }: { children: ReactNode }) {
  const isTime = useDeferredValue(true, false);
  return isTime && children;
}
