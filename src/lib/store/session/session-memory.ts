/**
 * Clears module-level memory at sign-out. Modules create their maps and sets here, so that sign-out
 * doesn't have to know them.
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
