/*
 * Settings route for the look of chats, with `ChatLook` imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/chat-look/ChatLook')).ChatLook,
  'settings.chatSettingsSettings',
);
