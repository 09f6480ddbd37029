import { people } from '@/i18n/format';
import { afterPaint } from '@/lib/store/session/after-paint';

/** The code of a conversation, and of what stands behind its header, in pieces that leave room for a touch in between. */
const PIECES: (() => unknown)[] = [
  () => import('../message/Bubble'),
  () => import('../chat/composer'),
  () => import('../chat/header'),
  () => import('../chat/menu'),
  async () => (await import('../chat/screens')).fetchScreens(),
  async () => (await import('../community/info/screen')).ChatInfo.fetchAhead(),
  () => people(2), // what counts and spells takes a while to be made
];

/** Has it ready by the time somebody opens a chat. What comes back stops it. */
export function loadConversations(): () => void {
  let isWanted = true;
  const loadFrom = async (at: number): Promise<void> => {
    await new Promise<void>((idle) => void afterPaint(idle));
    if (!isWanted) return;
    await PIECES[at]!();
    if (at + 1 < PIECES.length) await loadFrom(at + 1);
  };
  loadFrom(0).catch(() => undefined); // without a connection, a chat asks for it again
  return () => {
    isWanted = false;
  };
}
