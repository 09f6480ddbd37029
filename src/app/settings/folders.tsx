/*
 * Settings route for chat folders, with the `ChatFolders` screen imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/folders/ChatFolders')).ChatFolders,
  'chats.chatFoldersChats',
);
