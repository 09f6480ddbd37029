/*
 * Checks that payoutDetails turns the typed fields into one tidy text, or names the field at fault
 * together with the key of its message. The cases fill in only the fields they need and take the
 * others from NO_FIELDS.
 */
import { t } from '@/i18n';
import { NO_FIELDS, payoutDetails, type PayoutFields } from '@/ui/money/payout-details';

/**
 * Untidy on purpose, with outer spaces, small letters and a no-break space inside the IBAN, to
 * show what is cleaned up before sending.
 */
const BANK = {
  holder: 'Ann Ba',
  bank: ' My Bank ',
  iban: 'jo94 cbjo\u00a00010 00',
  swift: 'cbjojoax ',
};
const TRON = 'TJYeasTPa6gpBZVYXbM1wUJuYkAzrXwgkS';
/**
 * Thirteen times three digits and one more make the 40 hex digits that follow 0x.
 */
const BNB = `0x${'aB3'.repeat(13)}0`;

test.each<[string, Partial<PayoutFields>, string]>([
  ['bank', BANK, 'Name: Ann Ba\nBank: My Bank\nIBAN: JO94CBJO001000\nSWIFT: CBJOJOAX'],
  ['usdt', { wallet: ` ${TRON} ` }, `USDT TRC20: ${TRON}`],
  ['usdt', { wallet: BNB, network: 'BEP20' }, `USDT BEP20: ${BNB}`],
  ['spaceremit', { email: ' ann@kelvor.example ' }, 'SpaceRemit: ann@kelvor.example'],
  ['cash', { other: ' Amman, Ann ' }, 'Amman, Ann'],
])('a payout by %s with %j is sent as %j', (method, typed, details) => {
  expect(payoutDetails(method, { ...NO_FIELDS, ...typed })).toEqual({ details });
});

// Lengths count after trimming: "CBJOJOA " has eight characters but only seven letters, and "1234
// " has four digits. The first wallet still starts with T, but its small l doesn't occur in
// Base58, so it gets the same message as a wrong beginning.
test.each<[string, Partial<PayoutFields>, keyof PayoutFields, Parameters<typeof t>[0]]>([
  ['bank', { ...BANK, holder: 'Ann ' }, 'holder', 'earnings.enterYourFullNameAsItAppearsEarnings'],
  ['bank', { ...BANK, iban: 'JO94 CBJO 001' }, 'iban', 'earnings.enterTheFullIbanEarnings'],
  ['bank', { ...BANK, swift: 'CBJOJOA ' }, 'swift', 'earnings.enterTheSwiftCode8Or11Earnings'],
  [
    'usdt',
    { wallet: TRON.replace('J', 'l') },
    'wallet',
    'earnings.aTrc20WalletAddressStartsWithTEarnings',
  ],
  [
    'usdt',
    { wallet: TRON, network: 'BEP20' },
    'wallet',
    'earnings.aBep20WalletAddressStartsWith0xEarnings',
  ],
  [
    'spaceremit',
    { email: 'ann@kelvor' },
    'email',
    'earnings.enterTheEmailAddressForYourSpaceremitEarnings',
  ],
  ['cash', { other: '1234 ' }, 'other', 'earnings.enterThePayoutDetailsEarnings'],
])('a payout by %s with %j is refused for its %s', (method, typed, field, fault) => {
  expect(payoutDetails(method, { ...NO_FIELDS, ...typed })).toEqual({ field, fault });
});
