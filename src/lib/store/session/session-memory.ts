/**
 * What the store remembers beside its state, for one session only. Whoever keeps such memory makes it here,
 * and sign-out forgets it without knowing of it.
 */
const forgetters: (() => void)[] = [];

/** Called once at sign-out. */
export const forgetSession = (): void => forgetters.forEach((forget) => forget());

export function atSignOut(forget: () => void): void {
  forgetters.push(forget);
}

export function sessionMap<Key, Value>(): Map<Key, Value> {
  const map = new Map<Key, Value>();
  atSignOut(() => map.clear());
  return map;
}

export function sessionSet<Value>(): Set<Value> {
  const set = new Set<Value>();
  atSignOut(() => set.clear());
  return set;
}
