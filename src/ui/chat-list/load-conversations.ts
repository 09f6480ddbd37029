import { people } from '@/i18n/format';
import { afterPaint } from '@/lib/store/session/after-paint';

/** Loads the code of chats and their info screen, in pieces that leave room for touches. */
const PIECES: (() => unknown)[] = [
  () => import('../message/Bubble'),
  () => import('../chat/composer'),
  () => import('../chat/header'),
  () => import('../chat/menu'),
  async () => (await import('../chat/screens')).fetchScreens(),
  async () => (await import('../community/info/screen')).ChatInfo.fetchAhead(),
  () => people(2), // creates the number formats, which takes a while
];

/** Loads everything before the user opens a chat. The returned function stops it. */
export function loadConversations(): () => void {
  let isWanted = true;
  const loadFrom = async (at: number): Promise<void> => {
    await new Promise<void>((idle) => void afterPaint(idle));
    if (!isWanted) return;
    await PIECES[at]!();
    if (at + 1 < PIECES.length) await loadFrom(at + 1);
  };
  loadFrom(0).catch(() => undefined); // offline, opening a chat loads it again
  return () => {
    isWanted = false;
  };
}
