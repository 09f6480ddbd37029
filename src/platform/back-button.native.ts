/** A phone tells the topmost window itself. */
export const closeByBackButton = (_close: () => void) => (): void => undefined;
