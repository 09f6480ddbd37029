/** The platforms on which accounts can be verified, with texts in the interface's language. */
import {
  verificationLocationCopy,
  verificationProviderCopy,
  verificationProviderName,
} from '@/i18n/verification';
import { ask } from '@/lib/ask';
import type {
  VerifyLocationRecord,
  VerifyProviderRecord,
  VerifyProvidersAnswer,
} from '@/lib/records';
import { completeVerification } from '@/lib/records/complete';

export const loadVerification = async (): Promise<VerifyProvidersAnswer> =>
  completeVerification(await ask('GET /verify/providers'));

export const platformName = ({ id, name }: VerifyProviderRecord): string =>
  verificationProviderName(id, name);

export const placeLabel = ({ key, label }: VerifyLocationRecord): string =>
  verificationLocationCopy(key, 'label', label);

/** What to do with the code. A place may have instructions of its own. */
export const instructionFor = (
  { id, steps }: VerifyProviderRecord,
  place?: VerifyLocationRecord,
): string =>
  place?.instruction
    ? verificationLocationCopy(place.key, 'instruction', place.instruction)
    : verificationProviderCopy(id, 'steps', steps);
