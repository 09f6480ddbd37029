import { useState } from 'react';

/**
 * Keeps rows in the order in which they were first seen, with new ones at the end. A row that moved
 * up would take another's place under the finger.
 */
export function useSteadyOrder<Row extends { id: string }>(rows: readonly Row[]): Row[] {
  const [order, setOrder] = useState<readonly string[]>([]);
  const known = new Set(order);
  const added = rows.map(({ id }) => id).filter((id) => !known.has(id));
  const whole = [...order, ...added];
  if (added.length > 0) setOrder(whole);
  const byId = new Map(rows.map((row) => [row.id, row]));
  return whole.flatMap((id) => byId.get(id) ?? []);
}
