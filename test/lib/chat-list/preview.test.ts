/*
 * Checks that an empty last text means no messages only if nothing follows the cleared part: 9 of
 * 9 is empty, 3 of 9 isn't.
 */
import { previewOf } from '@/ui/chat-row/listed-chat';
import { aChat } from '../../records';

test.each([
  ['nothing was ever written', { last_seq: 0 }, 'No messages yet'],
  ['the history was cleared', { last_seq: 9, cleared_seq: 9 }, 'No messages yet'],
  ['only the last message was deleted', { last_seq: 9, cleared_seq: 3 }, ''],
])('the chat list’s preview when %s', (_case, chat, preview) => {
  expect(previewOf(aChat({ last_text: '', ...chat }))).toBe(preview);
});
