import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { Announced, Button, type ButtonKind, Sheet, SheetTitle, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

export interface RequestConfirmationProps {
  open: boolean;
  /** The heading, and the label of the confirming button. */
  title: string;
  description: string;
  /** Of the confirming button. Most actions end something. */
  kind?: ButtonKind;
  error?: string | null;
  /** The action is running: the sheet stays open until it has ended. */
  busy: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

/** Asks before an action that affects others or can't be undone. */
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
