import { canLinkBrandChat } from '@/i18n/community';
import { chatTitle } from '@/i18n/server';
import { projectChatList, useStore } from '@/lib/store';

/** Selects the user's groups and channels that this company may list. Make it once for each company. */
export const linkableChats = (companyId: string) =>
  projectChatList((chat) =>
    canLinkBrandChat(chat, companyId) ? { id: chat.id, title: chatTitle(chat) } : null,
  );

/** The chat may have been given away, or to another company, since it was drawn. */
export function demandLinkable(chatId: string, companyId: string): void {
  const chat = useStore.getState().chats[chatId];
  if (!chat || !canLinkBrandChat(chat, companyId)) throw new Error('not linkable');
}
