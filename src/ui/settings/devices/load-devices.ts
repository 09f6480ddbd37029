import { ask } from '@/lib/ask';

/** What is linked to the account, and what waits for a decision. */
export const loadDevices = () => ask('GET /me/device-links');
