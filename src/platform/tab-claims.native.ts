/** On phones, no other tab can claim anything. */
export const followFreed = (_listener: () => void): void => undefined;
export const awaitReturn = (): Promise<unknown> => Promise.resolve();
export const claim = (_id: string): Promise<boolean> => Promise.resolve(true);
/**
 * Rows already read come back unchanged, even an empty array; `read` runs only when `first` is
 * missing, and no id is checked.
 */
export const claimRows = async <Row>(read: () => Promise<Row[]>, first?: Row[]): Promise<Row[]> =>
  first ?? read();
export const release = (_id: string): void => undefined;
export const isAnyClaimedElsewhere = (): Promise<boolean> => Promise.resolve(false);
