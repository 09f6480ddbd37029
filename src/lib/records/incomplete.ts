import type { YesNo } from './contract';

/**
 * A record as the server may send it: every field but the id can be missing. `complete` fills them
 * in on arrival; the compiler doesn't accept this type as the whole record.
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
