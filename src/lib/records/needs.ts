import type { Done } from './contract';
import type { IsAnyId } from './ids';

/**
 * The required parts of an answer, written beside its record. Fields that aren't named may be
 * missing.
 * - `'id'` may arrive as a number, and becomes a string.
 * - `[item]`: a list. Damaged entries are dropped; if all are damaged, so is the list.
 * - `[null]`: a list whose entries aren't checked.
 * - `['every', item]`: a list that is saved whole. One damaged entry makes the answer unusable,
 *   since the next save would lose it.
 * - `['or null', need]`: required, but null has a meaning: a lifted limit isn't a missing one.
 * - `['perhaps', need]`: may be missing. A damaged value becomes null, which the type must allow; a
 *   damaged list that is saved whole still makes the answer unusable.
 */
export type Need<Value> =
  | (null extends Value ? readonly ['perhaps', NeedOf<NonNullable<Value>>] : never)
  | (undefined extends Value
      ? never
      : null extends Value
        ? readonly ['or null', NeedOf<NonNullable<Value>>]
        : NeedOf<Value>);

type NeedOf<Value> = [Value] extends [string]
  ? true extends IsAnyId<Value>
    ? 'id'
    : 'text'
  : [Value] extends [number]
    ? 'number'
    : [Value] extends [boolean]
      ? 'flag'
      : [Value] extends [readonly (infer Item)[]]
        ? readonly [Need<Item> | null] | readonly ['every', Need<Item>]
        : { readonly [Key in keyof Value]?: Need<Value[Key]> };

/** The needs of each call whose answer has content; null if the app doesn't read it. */
export type Needs<Calls> = {
  readonly [
    Name in keyof Calls as Calls[Name] extends { answer: infer Answer }
      ? [Answer] extends [Done]
        ? never
        : Name
      : never
  ]: Calls[Name] extends { answer: infer Answer }
    ? | ([Extract<Answer, Done>] extends [never]
          ? NeedOf<Answer>
          : readonly ['perhaps', NeedOf<Exclude<Answer, Done>>])
      | null
    : never;
};
