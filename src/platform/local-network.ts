/** Proves to another device that both are in the same local network. */
export type NetworkProof = (address: string, port: number, challenge: string) => Promise<string>;

/** A page can't access the local network. */
export const networkProof = (): NetworkProof | null => null;

export const mayUseNetwork = async (): Promise<boolean> => false;
