/** A page can't block screenshots. */
export function preventCapture(_key: string): void {}

export function allowCapture(_key: string): void {}
