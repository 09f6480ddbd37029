import { useEffect, useRef } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { kvSet } from '@/lib/db';
import { errText } from '@/lib/error-texts';
import { goToChat, router } from '@/lib/navigation';
import { openSaved } from '@/lib/store';
import { type MenuItem, PopMenu, toast, useScreenFocus } from '../kit';
import { useTheme, useThemeMode } from '../theme';

/** Opens the saved messages, which may take a while, unless the user has gone elsewhere by then. */
function useOpenSaved(): () => Promise<void> {
  const isFocused = useScreenFocus();
  const visit = useRef(0);
  useEffect(
    () => () => {
      visit.current += 1;
    },
    [isFocused],
  );
  return async () => {
    const started = visit.current;
    const isCurrent = () => visit.current === started;
    try {
      const chatId = await openSaved();
      router.run((bound) => goToChat(bound, chatId), isCurrent);
    } catch (error) {
      if (isCurrent()) toast(errText(error), 'err');
    }
  };
}

export function ChatsMenu({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { dark } = useTheme();
  const { top } = useSafeAreaInsets();
  const setMode = useThemeMode(({ set }) => set);
  const openSavedMessages = useOpenSaved();
  const items: MenuItem[] = [
    {
      icon: dark ? 'sun' : 'moon',
      title: t(dark ? 'chats.lightModeChats' : 'chats.darkModeChats'),
      onPress: () => {
        const mode = dark ? 'light' : 'dark';
        setMode(mode);
        kvSet('theme', mode);
      },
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
  return <PopMenu open={open} onClose={onClose} items={items} top={top + 48} />;
}
