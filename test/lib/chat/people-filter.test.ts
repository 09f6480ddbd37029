/*
 * Checks the rules of a filter that either shows only some people or hides some. The current
 * choice picks the opening mode, the mode decides who is on offer, and the picked ids become the
 * next choice.
 */
import type { MemberRecord } from '@/lib/records';
import {
  filterResult,
  initialMode,
  isOffered,
  type PeopleFilterState,
} from '@/ui/chat/people/filter-choice';

const member = (id: string, more: Partial<MemberRecord> = {}) =>
  ({ id, name: id.toUpperCase(), role: 'member', anon: false, ...more }) as MemberRecord;
const members = [member('ann'), member('bob'), member('anon_7', { anon: true })];
/**
 * This id doesn't look anonymous, so only the anon flag can keep Eve out.
 */
const masked = member('eve', { anon: true });

test.each<[string, Partial<PeopleFilterState>, string]>([
  ['nothing', {}, 'only'],
  ['hidden people', { hidden: ['ann'] }, 'hidden'],
  ['both', { only: ['bob'], hidden: ['ann'] }, 'only'],
])('the filter opens in the right mode with %s set', (_, state, mode) => {
  expect(initialMode({ only: [], hidden: [], ...state })).toBe(mode);
});

test('anonymous members can be hidden, but not selected', () => {
  const ids = (mode: 'only' | 'hidden') =>
    [...members, masked].filter((one) => isOffered(one, mode)).map(({ id }) => id);
  expect(ids('only')).toEqual(['ann', 'bob']);
  expect(ids('hidden')).toEqual(['ann', 'bob', 'anon_7', 'eve']);
});

// The names run parallel to the selected ids, so Dan, who isn't among the given members, holds an
// empty place before BOB.
test('selecting people keeps the hidden ones; hiding people clears the selection', () => {
  const before = { only: ['dan'], hidden: ['zoe'] };
  // The old selection of Dan is dropped, and hidden people get no names.
  expect(filterResult('hidden', ['anon_7'], members, before)).toEqual({
    only: [],
    hidden: ['anon_7'],
    names: [],
  });
  // Dan isn't on the first page of members; Eve has become anonymous since she was picked.
  expect(filterResult('only', ['dan', 'bob', 'eve'], [...members, masked], before)).toEqual({
    only: ['dan', 'bob'],
    hidden: ['zoe'],
    names: ['', 'BOB'],
  });
});
