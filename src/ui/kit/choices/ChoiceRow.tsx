/*
 * Turns a `Row` into one selectable answer: a pill at its right end and the `selected` state mark
 * the chosen one.
 */
import { t } from '@/i18n';
import { Pill } from '../buttons/Pill';
import { Row } from '../lists/Row';
import type { IconName } from '../look/Pictogram';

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
      // A press on the chosen row is dropped, so `onChoose` is called only to change the choice.
      if (!isChosen) onChoose();
    }}
  />
);
