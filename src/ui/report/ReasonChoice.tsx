import { reportReasonOptions } from '@/i18n/server';
import type { ReportReason } from '@/lib/records';
import { ChoiceRow, Section } from '../kit';

interface ReasonChoiceProps {
  title?: string;
  reason: ReportReason;
  onChoose: (reason: ReportReason) => void;
}

/** Why something is reported. */
export const ReasonChoice = ({ title, reason, onChoose }: ReasonChoiceProps) => (
  <Section title={title}>
    {reportReasonOptions().map(([code, text]) => (
      <ChoiceRow
        key={code}
        title={text}
        isChosen={code === reason}
        onChoose={() => onChoose(code)}
      />
    ))}
  </Section>
);
