import { t } from '@/i18n';
import { Pill } from './Pill';
import { Row } from './Row';

interface ChoiceRowProps {
  title: string;
  sub?: string;
  isChosen: boolean;
  onChoose: () => void;
}

/** One of several answers, of which one is always chosen. */
export const ChoiceRow = ({ title, sub, isChosen, onChoose }: ChoiceRowProps) => (
  <Row
    title={title}
    sub={sub}
    chevron={false}
    right={isChosen && <Pill text={t('chat.info.selectedId')} />}
    accessibilityState={{ selected: isChosen }}
    onPress={() => {
      if (!isChosen) onChoose();
    }}
  />
);
