import type { MemberRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';

/** Whom the user picks: the only people to be shown, or those to be hidden. */
export type FilterMode = 'only' | 'hidden';

/** What the filter is at: ids of people. */
export type PeopleFilterState = Readonly<Record<FilterMode, readonly string[]>>;

export const initialMode = ({ only, hidden }: PeopleFilterState): FilterMode =>
  only.length > 0 || hidden.length === 0 ? 'only' : 'hidden';

/** Nobody is looked for by what they wrote under a hidden identity. */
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
