type Off = false | 0 | '' | null | undefined;

/** The fields that are on: the contract lets the others be missing, and the app has to do without them. */
export const withoutOff = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => Boolean(value))) as {
    [Field in keyof Fields]?: Exclude<Fields[Field], Off>;
  };
