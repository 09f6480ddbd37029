/** A page has no entry in the device's settings. */
export const openSystemSettings: (() => Promise<void>) | null = null;
