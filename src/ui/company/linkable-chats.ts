import { canLinkBrandChat } from '@/i18n/community';
import { chatTitle } from '@/i18n/server';
import { projectChatList, useStore } from '@/lib/store';

/** Selects the user's chats that this company may list. Create it once for each company. */
export const linkableChats = (companyId: string) =>
  projectChatList((chat) =>
    canLinkBrandChat(chat, companyId) ? { id: chat.id, title: chatTitle(chat) } : null,
  );

/** Throws if the company may not list the chat: it may have been transferred since it was shown. */
export function demandLinkable(chatId: string, companyId: string): void {
  const chat = useStore.getState().chats[chatId];
  if (!chat || !canLinkBrandChat(chat, companyId)) throw new Error('not linkable');
}
