import { useEffect, useEffectEvent } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { direction, t } from '@/i18n';
import { closeByBackButton } from '@/platform/back-button';
import { DialogHost, Header, HeaderAction, ToastHost, useReducedMotion } from '../../kit';
import { useTheme } from '../../theme';
import { AddCourseEmail } from '../AddCourseEmail';

interface EmailSheetProps {
  open: boolean;
  chatId: string;
  onClose: () => void;
  /** The address has let the user in. */
  onMember: () => void;
}

/** Adds another address to the account, above the community that it is to open. */
export function EmailSheet({ open, chatId, onClose, onMember }: EmailSheetProps) {
  const theme = useTheme();
  const isReduced = useReducedMotion(open);
  const close = useEffectEvent(onClose);
  useEffect(() => (open ? closeByBackButton(() => close()) : undefined), [open]);
  return (
    <Modal
      visible={open}
      statusBarTranslucent
      navigationBarTranslucent
      animationType={isReduced ? 'none' : 'slide'}
      onRequestClose={onClose}
      accessibilityLabel={t('emailAccounts.add')}
    >
      <View {...{ dir: direction }} style={[styles.sheet, { backgroundColor: theme.bg }]}>
        <Header
          back={false}
          right={<HeaderAction title={t('common.cancel')} onPress={onClose} />}
        />
        <AddCourseEmail chatId={chatId} onDone={onClose} onMember={onMember} />
        <ToastHost />
        <DialogHost />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({ sheet: { flex: 1, direction } });
