/** A page can't keep anybody from taking pictures of it. */
export function preventCapture(_key: string): void {}

export function allowCapture(_key: string): void {}
