type Off = false | 0 | '' | null | undefined;

/** Drops fields that are off. The contract allows that, so the app must cope with it. */
export const withoutOff = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => Boolean(value))) as {
    [Field in keyof Fields]?: Exclude<Fields[Field], Off>;
  };
