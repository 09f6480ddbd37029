/*
 * Works out what the user may do with the page in front. Flags of the chat and the page's access
 * are combined into locks, which then decide about the original file, the menu's items and
 * forwarding. Capture protection and automatic saving run alongside and return nothing to the
 * caller.
 */
import { mediaUrl } from '@/lib/media';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { canForward, canSave } from '@/lib/share';
import type { OriginalSource } from '@/lib/share/original';
import { isDesktop } from '@/platform/desktop';
import type { ViewerParams } from '../common/open-viewer';
import { type MenuItem, useCaptureProtection } from '../kit';
import type { MediaAccess, ViewerPage } from './pages';
import { useAutoSave } from './use-auto-save';
import { useOriginal } from './use-original';
import { useViewerActions } from './use-viewer-actions';
import { viewerMenu } from './viewer-menu';

interface FrontPage {
  page: ViewerPage;
  access: MediaAccess;
  params: ViewerParams;
  chat: ChatRecord | undefined;
  myId: string | undefined;
  onDeleted: (messageId: string) => void;
}

/** The actions for the page in front. Also saves its photo and blocks screenshots where needed. */
export function useFrontPage(front: FrontPage): { items: MenuItem[]; mayForward: boolean } {
  const { page, access, params, chat, myId, onDeleted } = front;
  const { allowed, message, protectedMedia } = access;
  // `isLocked` covers the protection of chat and file; `locked` adds every video on desktop.
  // Automatic saving gets the first, as it handles only images.
  const isLocked = !!chat?.locked_content || protectedMedia;
  const locked = isLocked || (isDesktop && page.video);
  // False for other roles, and while the chat isn't loaded.
  useCaptureProtection(!!chat?.no_screenshots && chat.role === 'member');
  useAutoSave(message, isLocked, myId);

  // A file by itself has no message to check, so access and lock alone decide.
  const mayBeSaved = !locked && allowed && (!message || canSave(message));
  const original = mayBeSaved ? originalOf(params, message) : null;
  const hasOriginal = useOriginal(original, chat, myId);
  const run = useViewerActions({
    chatId: params.chat ?? '',
    message,
    video: page.video,
    original,
    onDeleted,
  });
  return {
    items: viewerMenu({ message, chat, myId, locked, hasOriginal }, run),
    mayForward: !!message && canForward(message, locked) && !!chat && !chat.academy_id,
  };
}

/** The file to request in its original size. If its message isn't loaded, it needs its own id. */
function originalOf(params: ViewerParams, message: MessageRecord | null): OriginalSource | null {
  // `params` describe the page that was opened, not the one now in front. With a message, the
  // address therefore comes from its own media key, and `uri` is only the fallback.
  const { chat: chatId, seq, uri = '', fileId } = params;
  if (!chatId || !(message || fileId)) return null;
  if (!message) return { chatId, seq: Number(seq), uri, fileId };
  const { key } = message.media ?? {};
  return { chatId, seq: message.seq ?? 0, uri: key ? mediaUrl(key) : uri };
}
