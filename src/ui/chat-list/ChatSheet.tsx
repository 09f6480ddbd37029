import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { openChatMute } from '@/lib/mute-target';
import { router } from '@/lib/navigation';
import { setPrefs, usePrefs } from '@/lib/prefs';
import type { ChatRecord } from '@/lib/records';
import { markRead, setChatPref, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { listedTitle } from '../chat-row';
import { Sheet, SheetItem, Txt } from '../kit';
import { withMembership } from './chips';

interface ChatSheetProps {
  /** Null: closed. */
  chatId: string | null;
  onClose: () => void;
}

export function ChatSheet({ chatId, onClose }: ChatSheetProps) {
  const chat = useStore(({ chats }) => (chatId === null ? undefined : chats[chatId]));
  const isGone = chatId !== null && !chat;
  useEffect(() => {
    if (isGone) onClose();
  }, [isGone, onClose]);
  return (
    <Sheet open={!!chat} onClose={onClose} accessibilityLabel={chat && listedTitle(chat)}>
      {chat && <ChatActions chat={chat} onClose={onClose} />}
    </Sheet>
  );
}

function ChatActions({ chat, onClose }: { chat: ChatRecord; onClose: () => void }) {
  const { id, pinned, muted } = chat;
  const folders = usePrefs((prefs) => prefs.folders);
  const closing = (act: () => void) => () => {
    onClose();
    act();
  };
  return (
    <>
      <Txt w="bold" size={17} numberOfLines={1} accessibilityRole="header" style={styles.title}>
        {listedTitle(chat)}
      </Txt>
      <SheetItem
        icon="pin"
        title={t(pinned ? 'chats.unpinChats' : 'chats.pinToTopChats')}
        onPress={closing(() => {
          setChatPref(id, { pinned: !pinned }).catch((error) => toast(errText(error), 'err'));
        })}
      />
      {chat.kind !== 'saved' && (
        <SheetItem
          icon={muted ? 'bellOff' : 'bell'}
          title={t('settings.notificationsSettings')}
          // Lets this sheet close before the next one opens.
          onPress={closing(() => requestAnimationFrame(() => openChatMute(id)))}
        />
      )}
      {chat.unread > 0 && (
        <SheetItem
          icon="checks"
          title={t('chats.markAsReadChats')}
          onPress={closing(() => markRead(id, chat.last_seq))}
        />
      )}
      {folders.map(({ id: folderId, name, chats }) => (
        <SheetItem
          key={folderId}
          icon="folder"
          title={t(chats.includes(id) ? 'chats.removeFromChats' : 'chats.addToFolderChats', {
            name,
          })}
          onPress={closing(() => setPrefs({ folders: withMembership(folders, folderId, id) }))}
        />
      ))}
      {folders.length === 0 && (
        <SheetItem
          icon="folder"
          title={t('chats.createAFolderChats')}
          onPress={closing(() => router.push('/settings/folders'))}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ title: { paddingHorizontal: 20, paddingVertical: 8 } });
