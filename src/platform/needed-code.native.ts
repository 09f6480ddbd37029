/** A phone has all of the app's code. */
export class OutdatedPage extends Error {}
export const followMissing = (_listener: () => void): void => undefined;
export const needed = <Code>(code: Promise<Code>): Promise<Code> => code;
