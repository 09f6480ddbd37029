/*
 * Collects three texts and sends them as a verification request. The form is filled from the last
 * request when the sheet opens, and typing changes only local state until it is sent. Sending goes
 * through `once`, which is given a way to find out from the server whether the request has been
 * made. While it runs, the sheet is locked; on success `onSent` is called, and closing is left to
 * the parent.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { once } from '@/lib/doubt';
import type { KycRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Button, LabelledInput, Sheet, SheetTitle, Txt, useChange } from '../kit';
import { sheetBody } from './sheet-body';

interface VerificationSheetProps {
  open: boolean;
  /** The last request, which fills the form at first. */
  kyc: KycRecord | null | undefined;
  onClose: () => void;
  onSent: () => void;
}

/**
 * Also the type of the request: its keys are sent unchanged as the body.
 */
const EMPTY = { full_name: '', country: '', payout_method: '' };
/**
 * The fields by which a request is recognised. One that is added to the form belongs here too, or
 * requests that differ only in it would be taken for the same.
 */
const FIELDS = ['full_name', 'country', 'payout_method'] as const;

/**
 * Missing values become empty strings, which the inputs and the comparison below both need.
 */
const saidIn = (kyc: KycRecord): typeof EMPTY => ({
  full_name: kyc.full_name ?? '',
  country: kyc.country ?? '',
  payout_method: kyc.payout_method ?? '',
});

/** A new request replaces the last one, so it is recognised by its content. */
const requestVerification = (request: typeof EMPTY) =>
  once(
    'POST /earnings/kyc',
    { body: request },
    {
      about: 'verification',
      before: () => ask('GET /earnings'),
      made: async () => {
        const { kyc } = await ask('GET /earnings');
        // Only a request still pending can be the one just sent. An older one that was rejected
        // doesn't count, even if the same texts are sent again.
        if (kyc?.status !== 'pending') return null;
        const said = saidIn(kyc);
        // Spaces at the ends are ignored on both sides, so 'Spain ' matches 'Spain', but 'spain'
        // doesn't. One differing field is enough for null.
        return FIELDS.every((field) => said[field].trim() === request[field].trim()) ? kyc : null;
      },
    },
  );

/** Asks the platform to verify who receives the money. */
export function VerificationSheet({ open, kyc, onClose, onSent }: VerificationSheetProps) {
  const [isSending, change] = useChange();
  const [typed, setTyped] = useState(EMPTY);
  // Remembers the last `open` to notice the change during rendering, so the form is filled before
  // it is first seen; an effect would show the old texts for a moment. `setWasOpen` has to run on
  // each change, or the rendering would repeat without end.
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    // Happens only on opening: a record that arrives while the user is typing doesn't overwrite
    // the form. Without a last request, the texts typed before stay.
    if (open && kyc) setTyped(saidIn(kyc));
  }
  const send = () =>
    void change(() => requestVerification(typed), {
      done: () => {
        toast(t('earnings.weReceivedYourVerificationRequestWellReviewEarnings'));
        onSent();
      },
    });
  return (
    <Sheet
      keyboardAware
      open={open}
      locked={isSending}
      onClose={onClose}
      accessibilityLabel={t('earnings.accountVerificationEarnings')}
      bodyStyle={sheetBody}
      footer={
        <Button title={t('earnings.submitForReviewEarnings')} loading={isSending} onPress={send} />
      }
    >
      <SheetTitle>{t('earnings.accountVerificationEarnings')}</SheetTitle>
      <Txt size={13.5} dim={2}>
        {t('earnings.theNameMustMatchTheNameOnEarnings')}
      </Txt>
      <LabelledInput
        label={t('earnings.fullNameAsShownOnYourIdEarnings')}
        maxLength={120}
        value={typed.full_name}
        onChangeText={(text) => setTyped({ ...typed, full_name: text })}
      />
      <LabelledInput
        label={t('earnings.countryEarnings')}
        maxLength={60}
        value={typed.country}
        onChangeText={(country) => setTyped({ ...typed, country })}
      />
      <LabelledInput
        multiline
        label={t('earnings.howDoYouWantToReceiveTheEarnings')}
        maxLength={300}
        value={typed.payout_method}
        onChangeText={(text) => setTyped({ ...typed, payout_method: text })}
      />
    </Sheet>
  );
}
