import type { Done } from './contract';
import type { IsAnyId } from './ids';

/**
 * What an answer can't do without, written beside its record. Fields that aren't named may be missing.
 * - `'id'` may come as a number, and is text behind this.
 * - `[item]` is a list: damaged entries are left out of it; one that has no others is damaged itself.
 * - `[null]` is a list whose entries aren't looked at.
 * - `['every', item]` is a list that is saved whole: one damaged entry spoils the answer, or the next saving would lose it.
 * - `['or null', need]` is there, and null says something of its own: a limit that is missing isn't one that was lifted.
 * - `['perhaps', need]` may be missing: what is damaged counts as missing, but for a list that is saved whole. It is null
 *   then, which its type has to say.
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

/** For each call that answers with more than that it was done; null where the app reads nothing of it. */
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
