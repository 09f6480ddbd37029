/*
 * Offers the report reasons as a single choice. The caller keeps the chosen reason, and without a
 * title the choice is still labelled with the default text.
 */
import { t } from '@/i18n';
import { reportReasonOptions } from '@/i18n/server';
import type { ReportReason } from '@/lib/records';
import { RowChoice, Section } from '../kit';

interface ReasonChoiceProps {
  title?: string;
  reason: ReportReason;
  onChoose: (reason: ReportReason) => void;
}

export const ReasonChoice = ({ title, reason, onChoose }: ReasonChoiceProps) => (
  <Section title={title}>
    <RowChoice
      label={title ?? t('report.reasonReport')}
      options={reportReasonOptions().map(([value, text]) => ({ value, title: text }))}
      value={reason}
      onChange={onChoose}
    />
  </Section>
);
