import { isPrivateMessage } from '@/lib/private-messages';
import type { SendOptions } from '../draft';

/**
 * What goes with each of several files: text and answer go with the first one, and an answer in private keeps all of
 * them private.
 */
export function optionsFor(index: number, options: SendOptions): SendOptions {
  if (index === 0) return options;
  const { replyTo, isPrivate } = options;
  const staysPrivate = replyTo !== null && isPrivateMessage(replyTo);
  return { text: '', replyTo: staysPrivate ? replyTo : null, isPrivate };
}
