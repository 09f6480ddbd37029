/*
 * Builds the pop-up menu of the chat list from a fixed set of actions: theme, new community, saved
 * messages and folders. The parent owns `open` and closes the menu through `onClose`.
 */
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { type MenuItem, PopMenu } from '../kit';
import { setThemeMode, useTheme } from '../kit/look/theme';
import { useOpenSaved } from '../shell/use-open-saved';

export function ChatsMenu({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { dark } = useTheme();
  const { top } = useSafeAreaInsets();
  const openSavedMessages = useOpenSaved();
  const items: MenuItem[] = [
    {
      icon: dark ? 'sun' : 'moon',
      title: t(dark ? 'chats.lightModeChats' : 'chats.darkModeChats'),
      // Icon, title and action all show the mode to switch to, not the current one: in the dark, a
      // sun that sets 'light'.
      onPress: () => setThemeMode(dark ? 'light' : 'dark'),
    },
    {
      icon: 'users',
      title: t('chats.newCommunityChats'),
      onPress: () => router.push('/community/new'),
    },
    {
      icon: 'bookmark',
      title: t('chats.savedMessagesChats'),
      divider: true,
      onPress: openSavedMessages,
    },
    {
      icon: 'folder',
      title: t('chats.chatFoldersChats'),
      onPress: () => router.push('/settings/folders'),
    },
  ];
  // The offset counts from below the safe area: with an inset of 24 the menu gets 72.
  return <PopMenu isInColumn open={open} onClose={onClose} items={items} top={top + 48} />;
}
