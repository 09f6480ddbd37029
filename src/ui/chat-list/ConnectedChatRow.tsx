/*
 * Connects one row of the chat list to the stores by the chat's id and hands the plain data to
 * `ChatListRow`. A touch first prepares the chat, and the press that follows opens it.
 */
import { memo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { errText } from '@/lib/error-texts';
import { openChatScreen } from '@/lib/navigation';
import { usePrefs } from '@/lib/prefs';
import { chatRowData, openChatFromList, prepareChatOpen, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { ChatListRow } from '../chat-row';
import { RowGuard } from '../kit';
import { firstFolderOf } from './chips';

/**
 * Navigates only if the store answers with true. A failure ends here as a toast, so the press
 * handler can drop the promise.
 */
async function open(chatId: string): Promise<void> {
  try {
    if (await openChatFromList(chatId)) openChatScreen(chatId);
  } catch (error) {
    toast(errText(error), 'err');
  }
}

interface ConnectedChatRowProps {
  chatId: string;
  onLongPress: (chatId: string) => void;
}

/** Subscribes to its own chat only, so that changes in other chats don't render it. */
export const ConnectedChatRow = memo(function ConnectedChatRow({
  chatId,
  onLongPress,
}: ConnectedChatRowProps) {
  // Compared field by field, so a new object with equal fields doesn't render the row.
  const chat = useStore(useShallow(({ chats }) => chatRowData(chats[chatId])));
  const academy = useStore(({ academies }) =>
    chat?.academy_id ? academies[chat.academy_id]?.name : undefined,
  );
  const lines = usePrefs(({ chatLines }) => chatLines);
  // Selects just the name, so folder changes that leave it the same don't render the row.
  const tag = usePrefs(({ folderTags, folders }) =>
    folderTags ? firstFolderOf(folders, chatId) : undefined,
  );
  // Must stay below the hooks, which have to run in the same order on each render.
  if (!chat) return null;
  return (
    <RowGuard of={chat}>
      <ChatListRow
        chat={chat}
        id={`row-${chatId}`}
        academy={academy}
        lines={lines}
        tag={tag}
        onPressIn={() => prepareChatOpen(chatId)}
        onPress={() => void open(chatId)}
        onLongPress={() => onLongPress(chatId)}
      />
    </RowGuard>
  );
});
