import { ask } from '@/lib/ask';

/** The devices that are linked to the account, and the requests that wait for a decision. */
export const loadDevices = () => ask('GET /me/device-links');
