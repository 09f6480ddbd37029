import { t } from '@/i18n';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { may } from '@/lib/rights';
import { canSave, canShare } from '@/lib/share';
import type { MenuItem } from '../kit';

export interface MenuState {
  /** The message in front; null for a file by itself, and for what the user may not see. */
  message: MessageRecord | null;
  chat: ChatRecord | undefined;
  myId: string | undefined;
  /** The file may not leave the app. */
  locked: boolean;
  hasOriginal: boolean;
}

export type ViewerAction =
  | 'original'
  | 'save'
  | 'all media'
  | 'show in chat'
  | 'reply'
  | 'share'
  | 'delete';

const mayDelete = (
  { sender }: MessageRecord,
  { chat, myId }: Pick<MenuState, 'chat' | 'myId'>,
): boolean => sender.id === myId || chat?.kind === 'saved' || (!!chat && may(chat, 'delete'));

/** What can be done with the photo or video in front. */
export function viewerMenu(state: MenuState, run: (action: ViewerAction) => void): MenuItem[] {
  const { message, chat, locked, hasOriginal } = state;
  const items: MenuItem[] = [];
  const offer = (action: ViewerAction, item: Omit<MenuItem, 'onPress'>) =>
    items.push({ ...item, onPress: () => run(action) });

  if (hasOriginal) offer('original', { icon: 'download', title: t('storage.downloadOriginal') });
  if (!message) return items;
  if (canSave(message, locked)) {
    offer('save', { icon: 'download', title: t('viewer.saveToGalleryViewer') });
  }
  if (chat?.kind !== 'saved') {
    offer('all media', { icon: 'image', title: t('viewer.allMediaViewer') });
  }
  offer('show in chat', { icon: 'chats', title: t('viewer.showInChatViewer') });
  if (chat?.can_post) offer('reply', { icon: 'reply', title: t('chat.touch.reply') });
  if (canShare(message, locked)) offer('share', { icon: 'share', title: t('chat.shareId') });
  if (mayDelete(message, state)) {
    offer('delete', { icon: 'trash', title: t('chat.deleteId'), danger: true, divider: true });
  }
  return items;
}
