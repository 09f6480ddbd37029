/** Which actions a message offers, to whom, and in which order. */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { isEmojiId } from '@/lib/emoji';
import { isPrivateMessage } from '@/lib/private-messages';
import type { ChatRecord, MessageKind, MessageRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { canForward, canSave, canShare } from '@/lib/share';
import type { SignalUpdate } from '@/lib/store/message-actions';
import type { IconName, MenuItem } from '../../kit';
import type { ConversationRights } from '../conversation-rights';

export type MessageAction =
  | 'reply'
  | 'copy'
  | 'forward'
  | 'pin'
  | 'edit'
  | 'save'
  | 'share'
  | 'poll-retract'
  | 'poll-close'
  | `sig:${SignalUpdate}`
  | 'reveal'
  | 'hide'
  | 'archive'
  | 'emoji-save'
  | 'profile'
  | 'report'
  | 'delete';

/**
 * A row names its action instead of carrying a handler, so the rules here stay free of side
 * effects.
 */
export type MessageMenuRow = Omit<MenuItem, 'onPress'> & { action: MessageAction };

export interface MenuContext {
  chat: Pick<ChatRecord, 'my_perms'>;
  rights: Pick<
    ConversationRights,
    'isTeam' | 'plain' | 'protectedContent' | 'lockedContent' | 'canSend'
  >;
  /** '' when nobody is signed in. */
  myId: string;
  /** The `seq` of each pinned message. */
  pins: readonly number[];
}

/**
 * Kinds whose media can be archived.
 */
const FILES: readonly MessageKind[] = ['image', 'video', 'voice', 'file'];
/**
 * Kinds that get no edit row in the normal menu, even with text.
 */
const FORMS: readonly MessageKind[] = ['poll', 'signal'];

/**
 * Builds the rows in display order: the common ones, then a divider and the special ones, with
 * deletion last. A null `seq` marks a message not yet accepted, which gets no reply, edit, pin or
 * report row.
 */
export function messageMenuRows(m: MessageRecord, context: MenuContext): MessageMenuRow[] {
  const { rights } = context;
  const isMine = m.sender.id === context.myId;
  const isAccepted = m.seq !== null;
  // Holds only for team members with the permission listed; a missing `my_perms` counts as none.
  const may = (permission: string) =>
    rights.isTeam && !!context.chat.my_perms?.includes(permission);

  const rows: MessageMenuRow[] = [];
  const offer = (action: MessageAction, icon: IconName, title: string) =>
    rows.push({ action, icon, title });
  const offerEdit = () => offer('edit', 'edit', t('chat.editId'));
  const offerDelete = () =>
    rows.push({
      action: 'delete',
      icon: 'trash',
      title: deleteTitle(m, rights.plain),
      danger: true,
    });

  if (isAccepted && rights.canSend) offer('reply', 'reply', t('chat.touch.reply'));
  const canEdit = isAccepted && isMine && m.text !== '';
  // Protected and private messages end here with at most reply, edit and delete, so nothing that
  // copies, forwards or saves their content is offered.
  if (rights.protectedContent || isPrivateMessage(m)) {
    if (canEdit) offerEdit();
    if (isMine || may('delete')) offerDelete();
    return rows;
  }

  const { kind } = m;
  const isLocked = rights.lockedContent;
  if (m.text !== '' && !m.hidden && !isLocked && kind !== 'promo') {
    offer('copy', 'copy', t('chat.copyTextId'));
  }
  if (canForward(m, isLocked)) offer('forward', 'forward', t('chat.forwardId'));
  if (isAccepted && (rights.plain || may('pin'))) {
    // `seq` can't be null here because of `isAccepted`; the fallback only satisfies the type.
    const isPinned = context.pins.includes(m.seq ?? 0);
    offer('pin', 'pin', isPinned ? t('chat.unpinId') : t('chat.pinId'));
  }
  if (canEdit && !FORMS.includes(kind)) offerEdit();

  // Remembers where the common rows end. After reply, copy, forward and pin it is 4, so `rows[4]`,
  // if one follows, later gets the divider.
  const common = rows.length;
  if (isAccepted) {
    if (canSave(m, isLocked)) {
      const isVideo = kind === 'video';
      const title = isVideo ? t('chat.saveVideoToGalleryId') : t('chat.savePhotoToGalleryId');
      offer('save', 'download', title);
    }
    if (kind !== 'promo' && canShare(m, isLocked)) offer('share', 'share', t('chat.shareId'));
    // A closed poll offers neither row. A vote can be retracted only if the user has one and the
    // poll isn't a quiz.
    if (m.poll && !m.poll.closed) {
      const { quiz, my_votes: votes, can_close: canClose } = m.poll;
      if (!quiz && votes.length > 0) offer('poll-retract', 'close', t('chat.retractMyVoteId'));
      if (canClose || isMine || rights.isTeam) offer('poll-close', 'lock', t('chat.endPollId'));
    }
    // Own messages of all kinds get this far, which works because `signalRows` returns nothing
    // without a signal.
    if (m.signal?.can_update || isMine || rights.isTeam) rows.push(...signalRows(m));
    // A hidden message can be revealed whoever sent it, but only someone else's can be hidden.
    if (may('hide')) {
      if (m.hidden) offer('reveal', 'shield', t('chat.showContentToEveryoneId'));
      else if (!isMine) offer('hide', 'lock', t('chat.hideContentFromMembersId'));
    }
    if (may('pin') && FILES.includes(kind) && !m.media?.expired) {
      offer('archive', 'bookmark', t('chat.archiveOrUnarchiveFileId'));
    }
    if (!m.hidden && customEmojiIds(m).length > 0) {
      offer('emoji-save', 'smile', t('chat.addEmojiToMyCollectionId'));
    }
  }
  if (!isMine && !rights.plain) {
    if (canOpenUserProfile(m.sender)) {
      const name = localizeDisplayName(m.sender.name);
      offer('profile', 'user', t('chat.sProfileId', { name }));
    }
    if (isAccepted) {
      rows.push({ action: 'report', icon: 'flag', title: t('chat.reportId'), danger: true });
    }
  }
  // Has to run before the delete row is added: with no special rows, `rows[common]` would
  // otherwise be that row and get the divider. Here it is undefined and no divider is set.
  const firstOfRest = rows[common];
  if (firstOfRest) firstOfRest.divider = true;

  if (isMine || rights.plain || may('delete')) offerDelete();
  return rows;
}

/**
 * A message without a `seq` is discarded rather than deleted for everyone.
 */
function deleteTitle({ seq }: MessageRecord, isSavedMessage: boolean): string {
  if (seq === null) return t('privateRequests.discardMessage');
  return isSavedMessage ? t('chat.deleteId') : t('chat.deleteForEveryoneId');
}

/** Ids of the text's custom emoji, each once. Leaves out the app's own, which everybody has. */
export const customEmojiIds = ({ ents }: MessageRecord): string[] => [
  ...new Set((ents ?? []).map(({ e }) => e).filter((id) => isEmojiId(id) && !id.startsWith('s_'))),
];

/**
 * The order matters: the index is the number of targets reached before this one, and `signalRows`
 * slices by it.
 */
const TARGETS = [
  ['sig:tp1', 'chat.1Id'],
  ['sig:tp2', 'chat.2Id'],
  ['sig:tp3', 'chat.3Id'],
] as const;

/** Status changes still possible for a trading signal. */
function signalRows({ signal }: MessageRecord): MessageMenuRow[] {
  if (!signal) return [];
  const { status, tps, sl, entry } = signal;
  const isOpen = status === 'open';
  // The number of the last target reached: 'tp2' gives 2, 'open' gives 0. Any other status without
  // a number leaves 0 and ends the menu's signal rows below.
  const reached = status.startsWith('tp') ? Number(status.slice(2)) : 0;
  if (!isOpen && reached === 0) return [];

  // Offers the targets after the last one reached, up to as many as the signal has. With three
  // targets, 'tp1' leaves the second and third; with two targets, 'tp2' leaves none.
  const rows = TARGETS.slice(reached, tps.length).map(([action, number]): MessageMenuRow => {
    const title = t('chat.markTargetAsReachedId', { arg1: t(number) });
    return { action, icon: 'check', title };
  });
  // Left out when the stop loss already equals the entry price, as the move would change nothing.
  if (sl !== entry) {
    const title = t('chat.moveStopLossToEntryPriceId');
    rows.push({ action: 'sig:be', icon: 'shield', title });
  }
  rows.push(
    { action: 'sig:sl', icon: 'alert', title: t('chat.markStopLossAsHitId') },
    { action: 'sig:closed', icon: 'lock', title: t('chat.closeSignalId') },
  );
  // Cancelling is possible only before the first target has been reached; after that the signal
  // can still be closed.
  if (isOpen)
    rows.push({ action: 'sig:cancelled', icon: 'close', title: t('chat.cancelSignalId') });
  return rows;
}
