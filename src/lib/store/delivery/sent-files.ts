import { deleteCopies } from '../../outgoing-copies';
import { forChat, publish, state, useStore } from '../state';
import { removeCacheFiles } from './outgoing-files';

/**
 * Deletes the local files of sent photos and voice notes once their chat is closed. While it is
 * open, they are shown and played from these files.
 */
export function releaseSentFiles(chatId: string): void {
  const held = state().msgs[chatId] ?? [];
  const files = held.flatMap(({ seq, local_uri }) => (seq !== null && local_uri) || []);
  if (files.length === 0) return;
  const msgs = held.map((message) => {
    if (message.seq === null || !message.local_uri) return message;
    const { local_uri: _, ...sent } = message;
    return sent;
  });
  publish(forChat(chatId, { msgs }));
  deleteCopies(...files);
  removeCacheFiles(files);
}

useStore.subscribe(({ openChatId }, { openChatId: left }) => {
  if (left !== null && left !== openChatId)
    void Promise.resolve().then(() => releaseSentFiles(left));
});
