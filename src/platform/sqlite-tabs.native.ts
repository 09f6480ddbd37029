/** On phones, the app has its storage to itself. */
export const hasTabs = false;
export const hasStorage = (): boolean => true;
export const isStorageElsewhere = (): Promise<boolean> => Promise.resolve(false);

export const inOneTab = <Call, Answer>(
  _open: () => Promise<unknown>,
  work: (call: Call) => Promise<Answer>,
): ((call: Call) => Promise<Answer>) => work;
