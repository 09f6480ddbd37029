import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { Button, Sheet, Txt } from '../kit';

export interface RequestConfirmationProps {
  open: boolean;
  /** The heading, and the name of the button that does it. */
  title: string;
  description: string;
  /** It is being done: the sheet stays until that has ended. */
  busy: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

/** Asks before something that can't be taken back. */
export function RequestConfirmation(props: RequestConfirmationProps) {
  const { open, title, description, busy, onClose, onConfirm } = props;
  return (
    <Sheet
      open={open}
      locked={busy}
      onClose={onClose}
      accessibilityLabel={title}
      bodyStyle={styles.body}
      footer={
        <>
          <Button kind="danger" title={title} loading={busy} onPress={onConfirm} />
          <Button kind="secondary" title={t('common.cancel')} disabled={busy} onPress={onClose} />
        </>
      }
    >
      <Txt w="bold" size={18} accessibilityRole="header">
        {title}
      </Txt>
      <Txt dim={2}>{description}</Txt>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
});
