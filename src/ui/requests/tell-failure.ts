import { privateRequestError } from '@/lib/private-requests';
import { toast } from '@/lib/toast';

/** A notice with the words that private requests have for the error. */
export const tellFailure = (error: unknown): void => toast(privateRequestError(error), 'err');
