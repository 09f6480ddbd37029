import { privateRequestError } from '@/lib/private-requests';
import { toast } from '@/lib/toast';

/** Shows an error with the texts for private requests. */
export const tellFailure = (error: unknown): void => toast(privateRequestError(error), 'err');
