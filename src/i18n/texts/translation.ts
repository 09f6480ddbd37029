import type { en } from './en';

export type TextKey = keyof typeof en;

/** The names in braces of a text, as a union. */
export type Placeholders<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Placeholders<Rest>
  : never;

type Same<A, B> = [A] extends [B] ? ([B] extends [A] ? true : false) : false;

/** The keys whose texts have other placeholders than the English ones. */
export type Differing<Table extends Record<TextKey, string>> = {
  [Key in TextKey]: Same<Placeholders<Table[Key]>, Placeholders<(typeof en)[Key]>> extends true
    ? never
    : Key;
}[TextKey];

/** `None<Differing<typeof table>>` ends each translated table: a type error there names the texts to mend. */
export type None<Keys extends never> = Keys;
