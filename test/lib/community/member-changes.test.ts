/*
 * Checks that a change to one member keeps a loaded page of the member list consistent.
 */
import type { MemberPageRecord, MemberRecord } from '@/lib/records';
import { withChange } from '@/ui/community/members/member-changes';

const page = {
  members: ['ann', 'bob', 'cid'].map((id) => ({ id, muted: false }) as MemberRecord),
  next: 3,
  hidden: false,
} satisfies MemberPageRecord;

test('removing a member moves the start of the next page back by one', () => {
  const { members, next } = withChange(page, 'bob', null);
  expect(members.map(({ id }) => id)).toEqual(['ann', 'cid']);
  // Whoever followed Bob moves up one place, so starting at 3 would skip a member.
  expect(next).toBe(2);
  expect(withChange({ ...page, next: null }, 'bob', null).next).toBeNull();
  // Eve isn't on this page, so its offset stays.
  expect(withChange(page, 'eve', null).next).toBe(3);
});
