/** The viewer's pages, and what the user may see of them. */
import { isProtectedMedia, mediaUrl } from '@/lib/media';
import {
  hasPrivateVisibility,
  isPrivateMessage,
  isPrivateStaff,
  isProtectedChat,
} from '@/lib/private-messages';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import type { ViewerParams } from '../common/open-viewer';
import { mediaAddress } from '../message/message-parts';

export interface ViewerPage {
  key: string;
  uri: string;
  video: boolean;
  /** As it was when the viewer opened; null for a file by itself. */
  m: MessageRecord | null;
}

const isShown = ({ seq, kind, media, hidden }: MessageRecord): boolean =>
  seq !== null &&
  (kind === 'image' || kind === 'video') &&
  !!media?.key &&
  !media.expired &&
  !hidden;

/** Files on this device, such as those being sent. */
const LOCAL = /^(file|content|blob|opfs):/;

/** A link may open the viewer, but only with files of the app's own server. */
function ownFile(uri: string): string {
  if (LOCAL.test(uri)) return uri;
  try {
    const { href } = new URL(uri); // as it will be fetched
    return href.startsWith(new URL(mediaUrl('')).href) ? href : '';
  } catch {
    return '';
  }
}

/** The chat's loaded pictures and videos, or only the requested one if it isn't among them. */
export function viewerPages(
  params: ViewerParams,
  messages: readonly MessageRecord[] = [],
): { pages: ViewerPage[]; first: number } {
  const shown = params.chat && params.seq ? messages.filter(isShown) : [];
  const first = shown.findIndex(({ seq }) => String(seq) === params.seq);
  if (first < 0) {
    const { uri = '', video } = params;
    return { pages: [{ key: 'one', uri: ownFile(uri), video: video === '1', m: null }], first: 0 };
  }
  const pages = shown.map((m) => ({
    key: m.id,
    uri: mediaAddress(m) ?? '',
    video: m.kind === 'video',
    m,
  }));
  return { pages, first };
}

interface Surroundings {
  params: ViewerParams;
  chat: ChatRecord | undefined;
  /** The chat's loaded messages as they are now. */
  messages: readonly MessageRecord[] | undefined;
  myId: string | undefined;
}

export interface MediaAccess {
  /** The file is fetched with the session's headers and never stored. */
  protectedMedia: boolean;
  allowed: boolean;
  message: MessageRecord | null;
}

export function mediaAccess(page: ViewerPage, around: Surroundings): MediaAccess {
  const { params, chat, messages, myId } = around;
  const { m, uri } = page;
  const live = m && messages?.find(({ id }) => id === m.id);
  const protectedMedia =
    (!!params.chat && isProtectedChat(chat, params.chat)) ||
    (m ? isPrivateMessage(m) : params.protected === '1' || isProtectedMedia(params.uri ?? '')) ||
    isProtectedMedia(uri);

  const maySee = () => {
    if (!protectedMedia) return true;
    if (!chat?.role) return false;
    if (m) return !!live && hasPrivateVisibility(chat, live, myId) && !isGone(live);
    const { privateThread } = params;
    return !privateThread || privateThread === myId || isPrivateStaff(chat);
  };
  const allowed = uri !== '' && maySee();
  return { protectedMedia, allowed, message: allowed ? (live ?? m) : null };
}

const isGone = ({ hidden, media, kind }: MessageRecord): boolean =>
  !!hidden || !!media?.expired || kind === 'deleted';
