import { t } from '@/i18n';
import type { AttachAction, AttachItem } from './AttachSheet';
import type { MediaSending } from './media-sending';
import { isBlankText } from './rules';
import type { ComposerState } from './use-composer';

interface Attachments {
  gallery: AttachItem[];
  actions: AttachAction[];
}

const isOffered = <Item>(item: Item | false): item is Item => item !== false;

/** What the attach sheet offers, in its order. The sheet has closed when an entry runs. */
export function attachments(
  { privateContext, draftText }: ComposerState,
  media: MediaSending,
  { schedule }: { schedule: () => void },
): Attachments {
  const actions: (AttachAction | false)[] = [
    !privateContext &&
      !isBlankText(draftText) && {
        id: 'schedule',
        icon: 'calendar',
        tabLabel: t('attachments.schedule'),
        title: t('chat.scheduleThisMessageId'),
        run: schedule,
      },
  ];
  return { gallery: media.gallery.filter(isOffered), actions: actions.filter(isOffered) };
}
