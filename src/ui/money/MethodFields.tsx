/*
 * Chooses the inputs for a payout method by its key and ties them to one set of fields owned by
 * the caller. Nothing is stored here: typed text goes up through `edit` and returns in `fields`. A
 * refusal names one field, and only that input shows it.
 */
import type { ComponentProps } from 'react';
import { t } from '@/i18n';
import type { PayoutMethodRecord } from '@/lib/records';
import { ChipChoice, LabelledInput, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import type { PayoutField, PayoutFields } from './payout-details';
import type { Refused } from './use-withdrawal';

interface MethodFieldsProps {
  method: PayoutMethodRecord;
  fields: PayoutFields;
  /**
   * Gets just the field that changed, for example `{ iban: '…' }`, so the receiver has to merge it
   * with the others.
   */
  edit: (typed: Partial<PayoutFields>) => void;
  refused: Refused | null;
}

/** The fields that say where the money goes. */
export function MethodFields({ method, fields, edit, refused }: MethodFieldsProps) {
  const theme = useTheme();
  // A function that is called, not a component: a component declared inside the render would be a
  // new type each time, and its input would be mounted again and lose the focus while typing.
  // `rest` is spread first, so a caller can't replace the value, the refusal or the handler.
  const field = (name: PayoutField, rest: ComponentProps<typeof LabelledInput>) => (
    <LabelledInput
      {...rest}
      value={fields[name]}
      refused={refused?.field === name ? refused : null}
      onChangeText={(text) => edit({ [name]: text })}
    />
  );
  switch (method.key) {
    case 'bank':
      return (
        <>
          {field('holder', {
            label: t('earnings.fullNameAsShownOnYourIdEarnings'),
            maxLength: 80,
          })}
          {field('bank', { label: t('earnings.bankNameEarnings'), maxLength: 60 })}
          {field('iban', { ...CAPITALS, label: 'IBAN', maxLength: 40 })}
          {field('swift', {
            ...CAPITALS,
            label: t('earnings.swiftCodeEarnings'),
            maxLength: 11,
          })}
        </>
      );
    // The network is chosen, not typed, so it bypasses `field`. It also goes into the label of the
    // wallet input, which changes with the choice. The address already typed is left as it is.
    case 'usdt':
      return (
        <>
          <ChipChoice
            label="USDT"
            options={NETWORKS}
            value={fields.network}
            onChange={(network) => edit({ network })}
          />
          {field('wallet', {
            ltr: true,
            code: true,
            label: t('earnings.yourWalletAddressOnTheNetworkEarnings', {
              net: fields.network,
            }),
            maxLength: 64,
          })}
          <Txt size={13.5} color={theme.danger}>
            {t('earnings.checkTheNetworkAndAddressATransferEarnings')}
          </Txt>
        </>
      );
    case 'spaceremit':
      return field('email', {
        ltr: true,
        code: true,
        keyboardType: 'email-address',
        label: t('earnings.emailAddressForYourSpaceremitAccountEarnings'),
        maxLength: 80,
      });
    // A method without a case of its own still works, with one free text. `||` makes an empty hint
    // fall back to the general label, as a missing one does.
    default:
      return field('other', {
        multiline: true,
        label: method.hint || t('earnings.payoutDetailsEarnings'),
        maxLength: 400,
      });
  }
}

/**
 * `as const` keeps the names as literal types, so that `onChange` passes on one of these two and
 * not just a string.
 */
const NETWORKS = [
  ['TRC20', 'TRC20'],
  ['BEP20', 'BEP20'],
] as const;

/**
 * This asks the keyboard for capitals but converts nothing: `edit` gets the letters as they were
 * entered.
 */
const CAPITALS = { ltr: true, code: true, autoCapitalize: 'characters' } as const;
