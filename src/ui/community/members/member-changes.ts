import type { MemberPageRecord, MemberRecord } from '@/lib/records';

/** What a decision changes about a member. Null if it has removed them. */
export type MemberChange = Partial<Pick<MemberRecord, 'role' | 'title' | 'muted'>> | null;

/** Changes one member in the list, which isn't loaded again: the user keeps their place in it. */
export function withChange(
  page: MemberPageRecord,
  id: string,
  change: MemberChange,
): MemberPageRecord {
  if (change) {
    const changed = (one: MemberRecord) => (one.id === id ? { ...one, ...change } : one);
    return { ...page, members: page.members.map(changed) };
  }
  const members = page.members.filter((one) => one.id !== id);
  // The members behind have moved up. Without this, the next page would skip one.
  const next = page.next && page.next - (page.members.length - members.length);
  return { ...page, members, next };
}
