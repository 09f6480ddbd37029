import type { YesNo } from './contract';

/**
 * A record as the server may send it: all but its id can be missing. Where it comes in, `complete` makes up for that;
 * the compiler lets nothing behind that place take it for the whole record.
 */
export type Incomplete<Value> = Value extends boolean
  ? YesNo
  : Value extends readonly (infer Item)[]
    ? Incomplete<Item>[]
    : Value extends object
      ? { [Field in keyof Value as Field extends 'id' ? Field : never]: Value[Field] } & {
          [Field in keyof Value]?: Incomplete<Value[Field]>;
        }
      : Value;
