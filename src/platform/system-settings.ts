/** A page has none in the device's settings. */
export const openSystemSettings: (() => Promise<void>) | null = null;
