/*
 * Turns a chat record and the header's state into the list of menu rows. Each row is either an
 * item or a falsy value from its condition, and the falsy ones are dropped at the end. The rows
 * call the actions they are given, except for notifications, which open the mute settings
 * directly.
 */
import { t } from '@/i18n';
import { openChatMute } from '@/lib/mute-target';
import type { ChatRecord } from '@/lib/records';
import type { MenuItem } from '../../kit';
import type { ChatTool } from '../ChatToolsHost';

/** What the rows of a chat's menu do. */
export interface MenuActions {
  tool: (tool: ChatTool) => void;
  info: () => void;
  clear: () => void;
  files: () => void;
  leave: () => void;
}

export interface MenuState {
  isProtected: boolean;
  isScoped: boolean;
  /** Number of people hidden by the user in this chat. */
  hidden: number;
}

/**
 * A scope wins over hidden people, as it does in the header's bars. With neither, the row has no
 * text at its right.
 */
function filterState({ isScoped, hidden }: MenuState): string | undefined {
  if (isScoped) return t('chat.onId');
  return hidden > 0 ? t('chat.hiddenId', { length: hidden }) : undefined;
}

/** The rows behind the "more" button. */
export function chatMenu(chat: ChatRecord, state: MenuState, run: MenuActions): MenuItem[] {
  const isSaved = chat.kind === 'saved';
  const isChannel = chat.format === 'channel';
  const { isProtected } = state;
  // The order here is the order on screen. An unprotected saved chat keeps three rows: search,
  // mentions and clear. An owner gets no row for leaving.
  const rows: (MenuItem | false | undefined)[] = [
    { icon: 'search', title: t('chat.searchMessagesId'), onPress: () => run.tool('search') },
    { icon: 'history', title: t('chat.allMentions'), onPress: () => run.tool('mentions') },
    !isSaved &&
      !isChannel &&
      !isProtected && {
        icon: 'users',
        title: t('chat.filterByPeopleId'),
        right: filterState(state),
        onPress: () => run.tool('people'),
      },
    !isSaved && {
      icon: chat.muted ? 'bellOff' : 'bell',
      title: t('settings.notificationsSettings'),
      onPress: () => openChatMute(chat.id),
    },
    !isSaved && {
      icon: 'info',
      title: t(isChannel ? 'chat.channelInfoId' : 'chat.communityInfoId'),
      onPress: run.info,
    },
    { icon: 'trash', title: t('chat.clearHistoryForMeId'), onPress: run.clear },
    isProtected && { icon: 'doc', title: t('private.openFiles'), onPress: run.files },
    !isSaved &&
      !isProtected &&
      chat.role !== 'owner' && {
        icon: 'logout',
        title: t(isChannel ? 'chat.leaveChannelId' : 'chat.leaveCommunityId'),
        danger: true,
        divider: true,
        onPress: run.leave,
      },
  ];
  // The type guard also narrows the result to MenuItem[].
  return rows.filter((row): row is MenuItem => !!row);
}
