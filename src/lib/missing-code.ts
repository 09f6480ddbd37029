import { hasNetwork } from '@/platform/network';
import { ApiError } from './api-error';
import { useStore } from './store';

/** Why code that comes with its first use hasn't come: without a connection, that is the reason. */
export const missingCode = (error: unknown): unknown =>
  hasNetwork() && useStore.getState().online ? error : new ApiError(0, 'offline');
