import { t } from '@/i18n';
import { type IconName, Sheet, SheetItem } from '../../kit';

export interface AttachItem {
  id: string;
  icon: IconName;
  title: string;
  run: () => void;
}

export interface AttachAction extends AttachItem {
  tabLabel: string;
}

interface AttachSheetProps {
  open: boolean;
  onClose: () => void;
  gallery: readonly AttachItem[];
  actions: readonly AttachAction[];
}

/** A picker that opens while the sheet is still going would go with it. */
const ACTION_DELAY_MS = 60;

/** What can be sent besides text. */
export function AttachSheet({ open, onClose, gallery, actions }: AttachSheetProps) {
  return (
    <Sheet open={open} onClose={onClose} accessibilityLabel={t('chatErgonomics.sendMedia')}>
      {[...gallery, ...actions].map(({ id, icon, title, run }) => (
        <SheetItem
          key={id}
          icon={icon}
          title={title}
          onPress={() => {
            onClose();
            setTimeout(run, ACTION_DELAY_MS);
          }}
        />
      ))}
    </Sheet>
  );
}
