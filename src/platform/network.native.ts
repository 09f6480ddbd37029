/** React Native doesn't tell: there the next try finds the network. */
export const followNetwork =
  (_listener: () => void): (() => void) =>
  () =>
    undefined;

export const hasNetwork = (): boolean => true;
