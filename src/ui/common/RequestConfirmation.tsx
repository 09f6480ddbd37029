import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { Announced, Button, type ButtonKind, Sheet, SheetTitle, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

export interface RequestConfirmationProps {
  open: boolean;
  /** The heading, and the name of the button that does it. */
  title: string;
  description: string;
  /** Of the button that does it: as a rule something ends. */
  kind?: ButtonKind;
  /** Why it couldn't be done. */
  error?: string | null;
  /** It is being done: the sheet stays until that has ended. */
  busy: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

/** Asks before something that concerns others, or can't be taken back. */
export function RequestConfirmation(props: RequestConfirmationProps) {
  const {
    open,
    title,
    description,
    kind = 'danger',
    error = null,
    busy,
    onClose,
    onConfirm,
  } = props;
  const theme = useTheme();
  return (
    <Sheet
      open={open}
      locked={busy}
      onClose={onClose}
      accessibilityLabel={title}
      bodyStyle={styles.body}
      footer={
        <>
          <Button kind={kind} title={title} loading={busy} onPress={onConfirm} />
          <Button kind="secondary" title={t('common.cancel')} disabled={busy} onPress={onClose} />
        </>
      }
    >
      <SheetTitle>{title}</SheetTitle>
      <Txt dim={2}>{description}</Txt>
      <Announced color={theme.danger}>{error}</Announced>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
});
