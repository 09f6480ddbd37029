import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import type { AttachAction, AttachItem } from './AttachSheet';
import type { ComposerProps } from './Composer';
import type { MediaSending } from './media-sending';
import { isBlankText } from './rules';
import type { ComposerState } from './use-composer';

interface Attachments {
  gallery: AttachItem[];
  actions: AttachAction[];
}

const isOffered = <Item>(item: Item | false): item is Item => item !== false;

interface Rights extends Pick<ComposerProps, 'richMedia' | 'pollsOff' | 'plain'> {
  canSignal: boolean;
}

/** What the attach sheet offers, in its order. The sheet has closed when an entry runs. */
export function attachments(
  { chatId, privateContext, draftText }: ComposerState,
  media: MediaSending,
  { richMedia, pollsOff, plain, canSignal }: Rights,
  { record, schedule }: Record<'record' | 'schedule', () => void>,
): Attachments {
  const actions: (AttachAction | false)[] = [
    richMedia && {
      id: 'voice',
      icon: 'mic',
      tabLabel: t('chatErgonomics.voice'),
      title: t('chat.voiceMessage'),
      run: record,
    },
    !pollsOff &&
      !plain &&
      !privateContext && {
        id: 'poll',
        icon: 'poll',
        tabLabel: t('attachments.poll'),
        title: t('chat.pollOrQuizId'),
        run: () => router.push({ pathname: '/poll/new', params: { chat: chatId } }),
      },
    canSignal &&
      !privateContext && {
        id: 'signal',
        icon: 'signal',
        tabLabel: t('admin.chat.signalId'),
        title: t('admin.chat.signalId'),
        run: () => router.push({ pathname: '/signal/new', params: { chat: chatId } }),
      },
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
