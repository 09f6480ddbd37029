/*
 * Shows one claim of an account elsewhere, with the code to look for, and lets staff approve or
 * reject it. The component keeps no state of its own: the typed count and the running decision
 * come in as props, and changes go back through onCount and onDecide. The caller therefore has to
 * store the count and set `running` while a decision is sent.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import {
  verificationLocationCopy,
  verificationProviderCopy,
  verificationProviderName,
} from '@/i18n/verification';
import type { VerifyReviewRecord } from '@/lib/records';
import { tryOpenPage } from '@/lib/share/open-page';
import { toast } from '@/lib/toast';
import { Button, Facts, FocusArea, LabelledInput, Txt } from '../../kit';

interface ReviewProps {
  review: VerifyReviewRecord;
  /**
   * Text rather than a number, so that the field can be empty.
   */
  count: string;
  onCount: (count: string) => void;
  /** The decision that is being sent. */
  running: string | null;
  /**
   * True approves the claim, false rejects it.
   */
  onDecide: (approve: boolean) => void;
}

/**
 * Failure to open is told in a toast, so the button can drop the promise.
 */
async function open(url: string) {
  if (!(await tryOpenPage(url))) toast(t('admin.couldntOpenTheLinkVerify'), 'err');
}

/** A user claims an account on another platform. Staff check whether the code is there. */
export function Review({ review, count, onCount, running, onDecide }: ReviewProps) {
  const { provider_id: id, provider_name, name, username, target, code, open_url } = review;
  // An empty name falls back to the username too, which ?? wouldn't do. Both decision buttons also
  // get this as `about`, as their titles are the same for every claim.
  const user = name || username;
  // Links the area to the block of text that describes it.
  const words = useId();
  const { location = '', location_label, metric_label } = review;
  // Without a metric label there is nothing to count, and the input is left out. What is typed
  // there is reduced to the digits 0 to 9, so "1,250" is reported as "1250".
  const countLabel =
    metric_label &&
    t('admin.countVerify', {
      metric_label: verificationProviderCopy(id, 'metric_label', metric_label),
    });
  return (
    <FocusArea about={words} style={styles.review}>
      <View id={words} style={styles.words}>
        <Facts w="bold" of={[verificationProviderName(id, provider_name), user]} />
        <Facts
          selectable
          of={[
            target,
            location_label && verificationLocationCopy(location, 'label', location_label),
          ]}
        />
        <Txt selectable dim={2}>{`${t('admin.requiredCodeVerify')} ${code}`}</Txt>
      </View>
      {countLabel && (
        <LabelledInput
          ltr
          label={countLabel}
          keyboardType="number-pad"
          value={count}
          onChangeText={(typed) => onCount(typed.replaceAll(/\D/g, ''))}
        />
      )}
      <View style={styles.actions}>
        <Button
          small
          title={t('admin.approveVerify')}
          about={user}
          loading={running === 'approve'}
          disabled={running !== null}
          onPress={() => onDecide(true)}
        />
        <Button
          small
          kind="secondary"
          title={t('admin.rejectVerify')}
          about={user}
          loading={running === 'reject'}
          disabled={running !== null}
          onPress={() => onDecide(false)}
        />
        {open_url && (
          <Button
            small
            kind="ghost"
            title={t('admin.openContentVerify')}
            onPress={() => void open(open_url)}
          />
        )}
      </View>
    </FocusArea>
  );
}

const styles = StyleSheet.create({
  review: { padding: 16, gap: 8 },
  words: { gap: 8 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
});
