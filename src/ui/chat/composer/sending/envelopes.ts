import { isPrivateMessage } from '@/lib/private-messages';
import type { Envelope } from '../desk';

/**
 * What goes with each of several files: text and answer go with the first one, and an answer in private keeps all of
 * them private.
 */
export function envelopeOf(index: number, envelope: Envelope): Envelope {
  if (index === 0) return envelope;
  const { replyTo, isPrivate } = envelope;
  const staysPrivate = replyTo !== null && isPrivateMessage(replyTo);
  return { text: '', replyTo: staysPrivate ? replyTo : null, isPrivate };
}
