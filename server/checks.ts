/** Reads one value of a query or a body; throws `Wrong` with what was expected instead. */
export type Check<T> = (value: unknown) => T;
export type Fields = Record<string, Check<unknown>>;
/**
 * Derives the type of the result from the checks, so the two can't drift apart.
 */
export type Read<F extends Fields> = { [K in keyof F]: ReturnType<F[K]> };

/**
 * A class of its own lets `record` tell a failed check from a bug inside one.
 */
export class Wrong extends Error {}
const wrong = (expected: string): never => {
  throw new Wrong(expected);
};

/**
 * `like` is only tested for a match somewhere, so a pattern for the whole text needs its own
 * anchors.
 */
export const text =
  (min = 0, max = 20_000, like?: RegExp): Check<string> =>
  (value) =>
    typeof value === 'string' &&
    value.length >= min &&
    value.length <= max &&
    (!like || like.test(value))
      ? value
      : wrong(like ? `a text like ${like.source}` : `a text of ${min} to ${max} characters`);

/**
 * NaN fails, since every comparison with it is false.
 */
export const number =
  (min = -Infinity, max = Infinity): Check<number> =>
  (value) =>
    typeof value === 'number' && value >= min && value <= max
      ? value
      : wrong(`a number from ${min} to ${max}`);

/**
 * Text such as "5" is refused here; `digits` is the check that converts it.
 */
export const whole =
  (min = 0, max = Number.MAX_SAFE_INTEGER): Check<number> =>
  (value) =>
    Number.isSafeInteger(value) && Number(value) >= min && Number(value) <= max
      ? Number(value)
      : wrong(`a whole number from ${min} to ${max}`);

/** A whole number in a query or a path, where it is text. */
export const digits =
  (min = 0, max = Number.MAX_SAFE_INTEGER): Check<number> =>
  (value) =>
    typeof value === 'string' && /^\d{1,16}$/.test(value)
      ? whole(min, max)(Number(value))
      : wrong('digits');

export const flag: Check<boolean> = (value) =>
  typeof value === 'boolean' ? value : wrong('true or false');

export const one =
  <const T extends string | number | boolean | null>(...values: T[]): Check<T> =>
  (value) =>
    values.includes(value as T) ? (value as T) : wrong(`one of ${values.map(String).join(', ')}`);

/**
 * One bad item fails the whole list.
 */
export const list =
  <T>(item: Check<T>, min = 0, max = 1000): Check<T[]> =>
  (value) =>
    Array.isArray(value) && value.length >= min && value.length <= max
      ? value.map(item)
      : wrong(`a list of ${min} to ${max}`);

/**
 * Makes a field of a `record` optional; null still goes to the inner check.
 */
export const maybe =
  <T>(check: Check<T>): Check<T | undefined> =>
  (value) =>
    value === undefined ? undefined : check(value);

/**
 * A missing field isn't null, so the inner check still decides about it.
 */
export const orNull =
  <T>(check: Check<T>): Check<T | null> =>
  (value) =>
    value === null ? null : check(value);

export const anything: Check<unknown> = (value) => value;

/** An object with these fields and no others. */
export const record =
  <F extends Fields>(fields: F): Check<Read<F>> =>
  (value) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value))
      return wrong('a record');
    const given = value as Record<string, unknown>;
    // Looks at own names only, so a field called "toString" counts as unknown.
    const unknown = Object.keys(given).find((name) => !Object.hasOwn(fields, name));
    if (unknown !== undefined) return wrong(`no field "${unknown}"`);
    const read: Record<string, unknown> = {};
    for (const [name, check] of Object.entries(fields)) {
      try {
        // A missing field reaches its check as undefined, and the check decides whether that is
        // allowed.
        const found = check(given[name]);
        // An optional field that wasn't given stays absent from the result.
        if (found !== undefined) read[name] = found;
      } catch (error) {
        // Puts the field's name in front, so nested records give a path: a wrong flag b inside a
        // reads "a": "b": true or false.
        if (error instanceof Wrong) wrong(`"${name}": ${error.message}`);
        throw error;
      }
    }
    return read as Read<F>;
  };
