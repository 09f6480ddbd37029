/*
 * Builds the rows of the "more" menu from the chat, the user's rights and a possibly waiting
 * request. Each entry of the list is a condition followed by a row, and the entries that fail are
 * filtered out at the end, so the written order is the order on screen. Rows either open a screen,
 * switch a preference of the user through prefer, or call the action object that the page's header
 * uses too.
 */
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { errText } from '@/lib/error-texts';
import { openChatScreen, router } from '@/lib/navigation';
import { openStudentRequest } from '@/lib/private-requests/preview';
import type { AcademyReference, ChatRecord } from '@/lib/records';
import { plainScreen } from '@/lib/screens';
import { setChatPref } from '@/lib/store';
import { toast } from '@/lib/toast';
import type { CommunityRights } from '../../common/community-rights';
import { openPage } from '../../common/open-page';
import { openQr } from '../../common/open-qr';
import { openScreen } from '../../common/open-screen';
import { type MenuItem } from '../../kit';
import { privateContactLabel } from '../../requests/private-contact-label';
import { type InfoActions, communityLink } from './use-info-actions';

interface MenuState {
  chat: ChatRecord;
  rights: CommunityRights;
  academy?: AcademyReference;
  /** The user's own request to the team, if it still waits. */
  requestId?: string;
}

/**
 * Accepts unknown so that optional flags can be passed directly; undefined reads as off.
 */
const onOff = (isOn: unknown) => t(isOn ? 'chat.onId' : 'chat.info.offId');

/**
 * Takes exactly the arguments of setChatPref and turns a failure into an error toast, so the menu
 * rows can call it without handling the promise.
 */
const prefer = (...change: Parameters<typeof setChatPref>) =>
  setChatPref(...change).catch((error: unknown) => toast(errText(error), 'err'));

/**
 * Content on the management screen picks between the same two screens, so a change to either route
 * concerns both places.
 */
const openCourse = ({ id, course }: ChatRecord): void =>
  openScreen(course ? 'course' : 'course/manage', id);

/**
 * The chat is both the thing reported and the place it belongs to, which is why its id is passed
 * twice.
 */
const reportCommunity = (id: string): void =>
  router.push(plainScreen('report', { kind: 'chat', target: id, chat: id }));

/** The rows of the "more" menu. Managers have some of them in the chat's management instead. */
export function infoMenu(
  { chat, rights, academy, requestId }: MenuState,
  act: InfoActions,
): MenuItem[] {
  const { id, updates_channel_id: updates } = chat;
  // Means "does not manage", so ordinary members are visitors too.
  const isVisitor = !rights.canManage;
  // For rows that managers find on the management screen. A member who also manages has isInside
  // false here, so the member list, course, shared content, scheduled messages and signal history
  // are left out of this menu.
  const isInside = isVisitor && rights.isCommunity && rights.isMember;
  // Conditions on data fields are written with !! because the list admits only false or undefined
  // beside real rows; a bare empty string or 0 would not fit the type.
  const rows: (MenuItem | false | undefined)[] = [
    rights.canShareLink && {
      icon: 'share',
      title: t('chat.info.shareCommunityLinkId'),
      onPress: act.share,
    },
    rights.canShareLink && {
      icon: 'qr',
      title: t('chat.paid.qrCodeId'),
      onPress: () => openQr({ url: communityLink(chat), title: chatTitle(chat) }),
    },
    isVisitor &&
      academy && {
        icon: 'academy',
        title: academy.name,
        onPress: () => openPage('academy', academy),
      },
    rights.isMember && {
      icon: 'pin',
      title: t('chat.info.pinToTopOfListId'),
      right: onOff(chat.pinned),
      // Sends the opposite of the flag as it was when the menu was built; a chat with no pinned
      // value yet becomes pinned.
      onPress: () => prefer(id, { pinned: !chat.pinned }),
    },
    rights.canHideIdentity && {
      icon: 'user',
      title: t('chat.info.hideMyIdentityInThisGroupId'),
      right: onOff(chat.anonymous),
      onPress: () => prefer(id, { anonymous: !chat.anonymous }),
    },
    isInside && {
      icon: 'users',
      title: t('groupSections.memberList'),
      onPress: () => openScreen('chat/members', id),
    },
    isInside &&
      !!chat.course && {
        icon: 'grad',
        title: t('academy.manage.courseId'),
        onPress: () => openCourse(chat),
      },
    isInside && {
      icon: 'image',
      title: t('groupSections.sharedContent'),
      onPress: () => openScreen('chat/files', id),
    },
    isInside &&
      rights.canPost && {
        icon: 'calendar',
        title: t('chat.scheduledMessagesId'),
        onPress: () => openScreen('chat/scheduled', id),
      },
    isInside &&
      !!chat.signals && {
        icon: 'signal',
        title: t('chat.info.signalHistoryId'),
        onPress: () => openScreen('chat/signals', id),
      },
    isVisitor &&
      rights.canOpenUpdates &&
      !!updates && {
        icon: 'megaphone',
        title: t('privateSettings.openChannel'),
        // Since updates is a constant, the check above still holds for its type inside this
        // callback.
        onPress: () => openChatScreen(updates),
      },
    rights.canWriteToTeam && {
      icon: 'chats',
      title: privateContactLabel(chat),
      right: requestId && t('privateRequests.pending'),
      // Passes the waiting request's id along, or undefined if there is none; the same value
      // decides whether the row carries the pending mark.
      onPress: () => openStudentRequest(id, requestId),
    },
    isVisitor &&
      rights.canDelete && {
        icon: 'trash',
        title: t(
          chat.format === 'channel' ? 'chat.info.deleteChannelId' : 'chat.info.deleteGroupId',
        ),
        danger: true,
        onPress: act.remove,
      },
    rights.canReport && {
      icon: 'flag',
      title: t('chat.info.reportCommunityId'),
      danger: true,
      onPress: () => reportCommunity(id),
    },
  ];
  // Keeps the order and narrows the type, so the caller receives complete rows only. The result
  // may be empty.
  return rows.filter((row): row is MenuItem => !!row);
}
