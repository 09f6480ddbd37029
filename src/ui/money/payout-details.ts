/*
 * Checks the recipient's fields for the chosen payout method and joins them into one text.
 * `payoutDetails` asks `faultIn` first and writes the text only if no fault is found; its caller
 * tells the two results apart by the presence of `fault`. Fields of the other methods are ignored,
 * so they may hold anything.
 */
import { t, type TextKey } from '@/i18n';

type Network = 'TRC20' | 'BEP20';

/** Where the money goes, as typed. The method decides which fields count. */
export interface PayoutFields {
  holder: string;
  bank: string;
  iban: string;
  swift: string;
  network: Network;
  wallet: string;
  email: string;
  other: string;
}

/**
 * The network is left out because its type allows just two values, which `faultIn` has no need to
 * check.
 */
export type PayoutField = Exclude<keyof PayoutFields, 'network'>;

export const NO_FIELDS: PayoutFields = {
  holder: '',
  bank: '',
  iban: '',
  swift: '',
  network: 'TRC20',
  wallet: '',
  email: '',
  other: '',
};

/**
 * Each pattern comes with the text shown when it doesn't match. Both are anchored, so the whole
 * address must fit: T and 33 more characters, or 0x and 40 hex digits.
 */
const ADDRESSES: Record<Network, readonly [like: RegExp, otherwise: TextKey]> = {
  TRC20: [/^T[1-9A-HJ-NP-Za-km-z]{33}$/, 'earnings.aTrc20WalletAddressStartsWithTEarnings'],
  BEP20: [/^0x[0-9a-fA-F]{40}$/, 'earnings.aBep20WalletAddressStartsWith0xEarnings'],
};

interface Fault {
  field: PayoutField;
  fault: TextKey;
}

/** Returns the first fault in a method's fields. */
function faultIn(method: string, fields: PayoutFields): Fault | undefined {
  const isShort = (text: string, least: number) => text.trim().length < least;
  if (method === 'bank') {
    const { holder, bank, iban, swift } = fields;
    if (isShort(holder, 5)) {
      return { field: 'holder', fault: 'earnings.enterYourFullNameAsItAppearsEarnings' };
    }
    if (isShort(bank, 2)) return { field: 'bank', fault: 'earnings.enterTheBankNameEarnings' };
    // Inner spaces are removed before counting, so "AB12 3456 7890" counts as 12 and passes, while
    // "AB12 3456 789" counts as 11.
    if (isShort(iban.replace(/\s/g, ''), 12)) {
      return { field: 'iban', fault: 'earnings.enterTheFullIbanEarnings' };
    }
    return isShort(swift, 8)
      ? { field: 'swift', fault: 'earnings.enterTheSwiftCode8Or11Earnings' }
      : undefined;
  }
  if (method === 'usdt') {
    const [like, otherwise] = ADDRESSES[fields.network];
    return like.test(fields.wallet.trim()) ? undefined : { field: 'wallet', fault: otherwise };
  }
  if (method === 'spaceremit') {
    const isAddress = /^\S+@\S+\.\S+$/.test(fields.email.trim());
    return isAddress
      ? undefined
      : { field: 'email', fault: 'earnings.enterTheEmailAddressForYourSpaceremitEarnings' };
  }
  return isShort(fields.other, 5)
    ? { field: 'other', fault: 'earnings.enterThePayoutDetailsEarnings' }
    : undefined;
}

/** The text for those who transfer the money, or the first fault. */
export function payoutDetails(method: string, fields: PayoutFields): { details: string } | Fault {
  const fault = faultIn(method, fields);
  if (fault) return fault;
  const { holder, bank, iban, swift, network, wallet, email, other } = fields;
  // The keys must match those in `faultIn`: a method added only here would be checked by its last
  // rule, on `other`, instead of its own fields.
  switch (method) {
    case 'bank':
      return {
        details: t('earnings.nameNbankNibanNswiftEarnings', {
          arg1: holder.trim(),
          arg2: bank.trim(),
          arg3: iban.replace(/\s/g, '').toUpperCase(),
          arg4: swift.trim().toUpperCase(),
        }),
      };
    case 'usdt':
      return { details: `USDT ${network}: ${wallet.trim()}` };
    case 'spaceremit':
      return { details: `SpaceRemit: ${email.trim()}` };
    default:
      return { details: other.trim() };
  }
}
