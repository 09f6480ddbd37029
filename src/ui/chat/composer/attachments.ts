/*
 * Builds the content of the attach sheet from the draft, the media entries and what the chat
 * allows. Entries that don't apply become false or undefined in place and are filtered out at the
 * end, which keeps the order. Nothing is sent here: an entry's `run` opens a screen or calls a
 * function handed in.
 */
import type { ReactNode } from 'react';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { openScreen } from '../../common/open-screen';
import type { AttachAction, AttachItem } from './AttachSheet';
import type { ComposerProps } from './Composer';
import { isBlankText } from './rules';
import type { MediaSending } from './sending/use-media-sending';
import type { ComposerState } from './use-composer';

interface Attachments {
  gallery: AttachItem[];
  galleryHint: ReactNode;
  actions: AttachAction[];
}

/**
 * A type guard, so that the filtered arrays lose false and undefined in their types too.
 */
const isOffered = <Item>(item: Item | false | undefined): item is Item => !!item;

/**
 * Composer props, plus two flags that the caller reads from the store.
 */
interface Rights extends Pick<ComposerProps, 'richMedia' | 'pollsOff' | 'plain' | 'onPromo'> {
  canSignal: boolean;
  hasCourse: boolean;
}

/** The entries of the attach sheet in order. They run after the sheet has closed. */
export function attachments(
  { chatId, privateContext, draftText }: ComposerState,
  media: MediaSending,
  { richMedia, pollsOff, plain, onPromo, canSignal, hasCourse }: Rights,
  { record, schedule }: Record<'record' | 'schedule', () => void>,
): Attachments {
  // Decides what the last entry does: with text it schedules the message, without it opens the
  // chat's scheduled ones.
  const hasText = !isBlankText(draftText);
  // In a private context only the file and voice entries can remain. The others each check for it,
  // and a new entry that isn't meant for private messages must do so as well.
  const actions: (AttachAction | false | undefined)[] = [
    media.file,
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
    hasCourse &&
      !privateContext && {
        id: 'lesson',
        icon: 'grad',
        tabLabel: t('attachments.lesson'),
        title: t('chat.lessonFromTheCourseId'),
        run: () => openScreen('course', chatId, { pick: '1' }),
      },
    canSignal &&
      !privateContext && {
        id: 'signal',
        icon: 'signal',
        tabLabel: t('admin.chat.signalId'),
        title: t('admin.chat.signalId'),
        run: () => router.push({ pathname: '/signal/new', params: { chat: chatId } }),
      },
    onPromo &&
      !privateContext && {
        id: 'promo',
        icon: 'megaphone',
        tabLabel: t('attachments.promote'),
        title: t('chat.promoteAnotherCommunityId'),
        run: onPromo,
      },
    !privateContext && {
      id: 'schedule',
      icon: 'calendar',
      tabLabel: t('attachments.schedule'),
      title: t(hasText ? 'chat.scheduleThisMessageId' : 'chat.scheduledMessagesId'),
      run: hasText ? schedule : () => openScreen('chat/scheduled', chatId),
    },
  ];
  // The gallery may hold gaps like the actions, so both are filtered.
  return {
    gallery: media.gallery.filter(isOffered),
    galleryHint: media.galleryHint,
    actions: actions.filter(isOffered),
  };
}
