import { t } from '@/i18n';
import { FullWindow, Header, HeaderAction, useOpenings } from '../../kit';
import { CourseEmailForm, useCourseEmail } from '../AddCourseEmail';

interface EmailSheetProps {
  open: boolean;
  chatId: string;
  onClose: () => void;
  /** The address has let the user in. */
  onMember: () => void;
}

/** Adds another address to the account, in a window over the community that it should open. */
export function EmailSheet(props: EmailSheetProps) {
  const openings = useOpenings(props.open);
  return openings > 0 ? <Visit key={openings} {...props} /> : null;
}

function Visit({ open, chatId, onClose, onMember }: EmailSheetProps) {
  const state = useCourseEmail({ open, chatId, onMember });
  return (
    <FullWindow open={open} label={t('emailAccounts.add')} onClose={onClose}>
      <Header back={false} right={<HeaderAction title={t('common.cancel')} onPress={onClose} />} />
      <CourseEmailForm state={state} chatId={chatId} onDone={onClose} />
    </FullWindow>
  );
}
