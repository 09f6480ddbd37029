/** React Native has no such event: the next retry finds the network. */
export const followNetwork =
  (_listener: () => void): (() => void) =>
  () =>
    undefined;

export const hasNetwork = (): boolean => true;
