/** On phones, there are no other tabs to tell. */
export const tellAccount = (_id: string | null): void => undefined;
export const reloadTab = (): void => undefined;
export const followAccount = (_current: () => string | null | undefined): void => undefined;
export const tellSetting = (_key: string, _value: unknown, _was?: unknown): void => undefined;
export const followSettings = (
  _listener: (key: string, value: unknown, was?: unknown) => void,
): void => undefined;
