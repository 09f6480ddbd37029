import { isPrivateMessage } from '@/lib/private-messages';
import type { SendOptions } from '../draft';

/**
 * Options for one of several files. Only the first gets the text and a public reply. A private
 * reply goes with all of them, which keeps them private.
 */
export function optionsFor(index: number, options: SendOptions): SendOptions {
  if (index === 0) return options;
  const { replyTo, isPrivate } = options;
  const staysPrivate = replyTo !== null && isPrivateMessage(replyTo);
  return { text: '', replyTo: staysPrivate ? replyTo : null, isPrivate };
}
