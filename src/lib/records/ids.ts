declare const mayBeNumber: unique symbol;

/**
 * An id that the server may send as a number. It becomes a string on arrival, since ids are used in
 * keys, comparisons and paths. An id that is sent back in a body must keep its type: see
 * `PollOptionId`.
 */
export type AnyId = string & { readonly [mayBeNumber]?: true };

export type IsAnyId<Value> = Value extends { readonly [mayBeNumber]?: infer Mark }
  ? unknown extends Mark
    ? false
    : true
  : false;

/** A record as the server sends it, with ids that may still be numbers. */
export type Travelling<Value> = Value extends string
  ? IsAnyId<Value> extends true
    ? string | number
    : Value
  : unknown extends Value
    ? Value
    : Value extends number | boolean | null | undefined
      ? Value
      : Value extends readonly (infer Item)[]
        ? Travelling<Item>[]
        : { [Key in keyof Value]: Travelling<Value[Key]> };
