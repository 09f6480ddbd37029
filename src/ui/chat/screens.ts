/** The most visited screens. On the web their code loads after the app's first render. */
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
  // The chat list fetches this too, but a chat opened by a link has no list before it.
  afterPaint(() => void Viewer.fetchAhead().catch(() => undefined));
  return Body;
}, titleOf);

/** Fetches the code ahead, so that opening a chat or a picture doesn't wait for it. */
export async function fetchScreens(): Promise<void> {
  await ChatHistory.fetchAhead();
  await Viewer.fetchAhead();
}

// For a link to a chat, the page already includes this code (see metro/page-scripts.js).
if (location.pathname.startsWith('/chat/')) ChatHistory.fetchAhead().catch(() => undefined);
