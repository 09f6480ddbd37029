/** What most visits lead to, but none begins with: in the page its code follows the first picture of the app. */
import { useStore } from '@/lib/store';
import { afterPaint } from '@/lib/store/session/after-paint';
import { listedTitle } from '../chat-row/listed-chat';
import { lazyScreen } from '../common/lazy-screen';

const titleOf = ({ id }: { id: string }) => {
  const chat = useStore.getState().chats[id];
  return chat && listedTitle(chat);
};

export const Viewer = lazyScreen(async () => (await import('../viewer/Viewer')).Viewer);

export const ChatHistory = lazyScreen(async () => {
  const { ChatHistory: Body } = await import('./ChatHistory');
  // A chat that a link opened has no list before it that would have fetched this.
  afterPaint(() => void Viewer.fetchAhead().catch(() => undefined));
  return Body;
}, titleOf);

/** Nobody who presses a chat or a picture should have to wait for code. */
export async function fetchScreens(): Promise<void> {
  await ChatHistory.fetchAhead();
  await Viewer.fetchAhead();
}

// Whoever comes by a link to a chat: its code has come with the rest (see metro/page-scripts.js).
if (location.pathname.startsWith('/chat/')) ChatHistory.fetchAhead().catch(() => undefined);
