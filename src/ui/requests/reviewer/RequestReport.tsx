/*
 * Shows a sheet in which a reviewer picks a reason, adds optional details and sends a report. The
 * form lives in this component's state and starts afresh at each opening, while `useChange` tells
 * whether a report is on its way. During that time the sheet is locked and its fields don't
 * change. A success thanks the user and closes the sheet through the parent; a failure is told and
 * leaves the form as it was.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { reportPrivateRequest } from '@/lib/private-requests';
import type { ReportReason } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Button, Input, Sheet, SheetTitle, Txt, useChange } from '../../kit';
import { ReasonChoice } from '../../report/ReasonChoice';
import { tellFailure } from '../tell-failure';

const LONGEST_DETAILS = 500;
/**
 * Shared by all openings. Edits replace the form object and never change this one, so it can be
 * set again as it is.
 */
const EMPTY: { reason: ReportReason; details: string } = { reason: 'spam', details: '' };

interface RequestReportProps {
  open: boolean;
  chatId: string;
  requestId: string;
  onClose: () => void;
}

/** Reports a request to the platform's moderation, without deciding it. */
export function RequestReport({ open, chatId, requestId, onClose }: RequestReportProps) {
  const [{ reason, details }, setForm] = useState(EMPTY);
  const [wasOpen, setWasOpen] = useState(open);
  // Compares with the last render instead of using an effect, so that the old form isn't painted
  // first. The form is reset on opening, not on closing: a sheet that is going away keeps its
  // content.
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setForm(EMPTY);
  }
  const [isSending, change] = useChange();

  // Details of spaces only, such as "   ", are trimmed to an empty string and sent as undefined.
  const submit = () =>
    change(() => reportPrivateRequest(chatId, requestId, reason, details.trim() || undefined), {
      done: () => {
        toast(t('report.weReceivedYourReportThankYouWellReport'));
        onClose();
      },
      failed: tellFailure,
    });

  return (
    <Sheet
      open={open}
      keyboardAware
      locked={isSending}
      onClose={onClose}
      accessibilityLabel={t('privateRequests.reportTitle')}
      bodyStyle={styles.body}
      footer={
        <>
          <Button
            kind="danger"
            title={t('report.submitReportReport')}
            loading={isSending}
            onPress={() => void submit()}
          />
          <Button
            kind="secondary"
            title={t('common.cancel')}
            disabled={isSending}
            onPress={onClose}
          />
        </>
      }
    >
      <SheetTitle>{t('privateRequests.reportTitle')}</SheetTitle>
      <Txt dim={2}>{t('privateRequests.reportHelp')}</Txt>
      <View style={styles.reasons}>
        <ReasonChoice
          reason={reason}
          onChoose={(chosen) => {
            // `ReasonChoice` gets no disabled state, so a choice made while sending is dropped
            // here.
            if (!isSending) setForm({ reason: chosen, details });
          }}
        />
      </View>
      <Input
        multiline
        maxLength={LONGEST_DETAILS}
        editable={!isSending}
        placeholder={t('report.detailsOptionalReport')}
        value={details}
        onChangeText={(text) => setForm({ reason, details: text })}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
  reasons: { marginHorizontal: -16 },
});
