/*
 * Draws a row that shows a pill and reports itself as selected while it is chosen.
 */
import { t } from '@/i18n';
import type { IconName } from './Pictogram';
import { Pill } from './Pill';
import { Row } from './Row';

interface ChoiceRowProps {
  icon?: IconName;
  title: string;
  sub?: string;
  isChosen: boolean;
  onChoose: () => void;
}

/** One of several answers, of which one is always chosen. */
export const ChoiceRow = ({ isChosen, onChoose, ...row }: ChoiceRowProps) => (
  <Row
    {...row}
    chevron={false}
    right={isChosen && <Pill text={t('chat.info.selectedId')} />}
    accessibilityState={{ selected: isChosen }}
    onPress={() => {
      // Pressing the chosen row does nothing, so onChoose runs only for a change.
      if (!isChosen) onChoose();
    }}
  />
);
