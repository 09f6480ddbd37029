import { type ReactNode, useDeferredValue } from 'react';

/** For content that is out of sight at first: renders it after the rest, without blocking. */
export function Later({ children }: { children: ReactNode }) {
  const isTime = useDeferredValue(true, false);
  return isTime && children;
}
