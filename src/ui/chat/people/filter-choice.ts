import type { MemberRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';

/** Whether the user picks the only people to show, or people to hide. */
export type FilterMode = 'only' | 'hidden';

/** The current filter, as ids of people. */
export type PeopleFilterState = Readonly<Record<FilterMode, readonly string[]>>;

export const initialMode = ({ only, hidden }: PeopleFilterState): FilterMode =>
  only.length > 0 || hidden.length === 0 ? 'only' : 'hidden';

/** "only" doesn't offer people with a hidden identity: it would collect what they wrote. */
export const isOffered = (member: MemberRecord, mode: FilterMode): boolean =>
  mode === 'hidden' || canOpenUserProfile(member);

export interface FilterResult extends PeopleFilterState {
  /** Of the people in `only`, in their order; "" where the name isn't known. */
  names: readonly string[];
}

export function filterResult(
  mode: FilterMode,
  selected: readonly string[],
  members: readonly MemberRecord[],
  before: PeopleFilterState,
): FilterResult {
  if (mode === 'hidden') return { only: [], hidden: selected, names: [] };
  const known = new Map(members.map((member) => [member.id, member]));
  const only = selected.filter((id) => canOpenUserProfile(known.get(id) ?? { id }));
  return { only, hidden: before.hidden, names: only.map((id) => known.get(id)?.name ?? '') };
}
