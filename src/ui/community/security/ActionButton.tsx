import { labelled } from '@/i18n/format';
import { Button, type ButtonKind } from '../../kit';

interface ActionButtonProps {
  title: string;
  /** Whom or what it is about: many such buttons stand below each other. */
  about: string;
  kind?: ButtonKind;
  isDisabled: boolean;
  onPress: () => void;
}

export const ActionButton = ({
  title,
  about,
  kind = 'secondary',
  isDisabled,
  onPress,
}: ActionButtonProps) => (
  <Button
    small
    kind={kind}
    title={title}
    accessibilityLabel={labelled(title, about)}
    disabled={isDisabled}
    onPress={onPress}
  />
);
