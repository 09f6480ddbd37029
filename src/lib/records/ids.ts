declare const mayBeNumber: unique symbol;

/**
 * An id that the server may write as a number, since the contract doesn't say what it is. It is text from where it comes
 * in, as all ids are in keys, comparisons and paths. What goes back in a body has to stay as it came: see `PollOptionId`.
 */
export type AnyId = string & { readonly [mayBeNumber]?: true };

export type IsAnyId<Value> = Value extends { readonly [mayBeNumber]?: infer Mark }
  ? unknown extends Mark
    ? false
    : true
  : false;

/** A record as it travels. */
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
