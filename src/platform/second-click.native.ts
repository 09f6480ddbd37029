/** A phone's window keeps all touches until it has gone. */
export const dropSecondClick = (): void => undefined;
