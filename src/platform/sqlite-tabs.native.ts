/** On phones, the app has its storage to itself. */
export const hasTabs = false;
export const hasStorage = (): boolean => true;

export const inOneTab = <Call, Answer>(
  _open: () => Promise<unknown>,
  work: (call: Call) => Promise<Answer>,
): ((call: Call) => Promise<Answer>) => work;

export const followFreed = (_listener: () => void): void => undefined;
export const awaitReturn = (): Promise<unknown> => Promise.resolve();
export const claim = (_id: string): Promise<boolean> => Promise.resolve(true);
export const isAnyClaimedElsewhere = (): Promise<boolean> => Promise.resolve(false);
export const isStorageElsewhere = (): Promise<boolean> => Promise.resolve(false);
export const release = (_id: string): void => undefined;
export const claimRows = async <Row>(read: () => Promise<Row[]>, first?: Row[]): Promise<Row[]> =>
  first ?? read();

export const tellAccount = (_id: string | null): void => undefined;
export const reloadTab = (): void => undefined;
export const followAccount = (_current: () => string | null | undefined): void => undefined;
export const tellSetting = (_key: string, _value: unknown, _was?: unknown): void => undefined;
export const followSettings = (
  _listener: (key: string, value: unknown, was?: unknown) => void,
): void => undefined;
export const askBeforeClosing = (_isNeeded: () => boolean): void => undefined;
