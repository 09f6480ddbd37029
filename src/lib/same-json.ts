/**
 * Compares two JSON values; an undefined field counts as absent. With `isSent`, `b` is what the
 * server sent: it may have 1 and 0 for true and false.
 */
export function sameJson(a: unknown, b: unknown, isSent = false): boolean {
  if (a === b) return true;
  if (isSent && typeof a === 'boolean') return Number(a) === b;
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false;
  if (Array.isArray(a)) {
    return (
      Array.isArray(b) &&
      a.length === b.length &&
      a.every((item, index) => sameJson(item, b[index], isSent))
    );
  }
  if (Array.isArray(b)) return false;
  const left = a as Record<string, unknown>;
  const right = b as Record<string, unknown>;
  for (const key in left) {
    if (left[key] !== right[key] && !sameJson(left[key], right[key], isSent)) return false;
  }
  for (const key in right) if (right[key] !== undefined && left[key] === undefined) return false;
  return true;
}
