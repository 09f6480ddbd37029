/* oxlint-disable typescript/no-require-imports -- what loads when is the point of this file */
import { people } from '@/i18n/format';
import { afterPaint } from '@/lib/store/after-paint';

/** The code of a conversation, in pieces that leave room for a touch in between. */
const PIECES: (() => unknown)[] = [
  () => require('../message/Bubble'),
  () => require('../chat/composer'),
  () => require('../chat/header'),
  () => require('../chat/menu'),
  () => require('../chat/ChatHistory'),
  () => people(2), // what counts and spells takes a while to be made
];

/** Has it ready by the time somebody opens a chat. What comes back stops it. */
export function loadConversations(): () => void {
  let timer: ReturnType<typeof afterPaint>;
  const loadFrom = (at: number) => {
    timer = afterPaint(() => {
      PIECES[at]?.();
      if (at + 1 < PIECES.length) loadFrom(at + 1);
    });
  };
  loadFrom(0);
  return () => clearTimeout(timer);
}
