import type { MemberPageRecord, MemberRecord } from '@/lib/records';

/** What a decision makes of a member; null when it has put them out. */
export type MemberChange = Partial<Pick<MemberRecord, 'role' | 'title' | 'muted'>> | null;

/** The list stays as it is but for this member: nobody who works through it is led back to its beginning. */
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
  // Those behind have moved up: without this the next page would leave one out.
  const next = page.next && page.next - (page.members.length - members.length);
  return { ...page, members, next };
}
