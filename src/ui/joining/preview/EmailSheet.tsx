import { t } from '@/i18n';
import { FullWindow, Header, HeaderAction } from '../../kit';
import { AddCourseEmail } from '../AddCourseEmail';

interface EmailSheetProps {
  open: boolean;
  chatId: string;
  onClose: () => void;
  /** The address has let the user in. */
  onMember: () => void;
}

/** Adds another address to the account, above the community that it is to open. */
export const EmailSheet = ({ open, chatId, onClose, onMember }: EmailSheetProps) => (
  <FullWindow open={open} label={t('emailAccounts.add')} onClose={onClose}>
    <Header back={false} right={<HeaderAction title={t('common.cancel')} onPress={onClose} />} />
    <AddCourseEmail chatId={chatId} onDone={onClose} onMember={onMember} />
  </FullWindow>
);
