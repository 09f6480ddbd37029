import { deleteCopies } from '../../outgoing-copies';
import { forChat, publish, state, useStore } from '../state';
import { removeCacheFiles } from './outgoing-files';

/**
 * A sent photo or voice note shows, or plays on, from its file on this device as long as its chat is open. Then the
 * file goes, and the server's copy takes its place.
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
