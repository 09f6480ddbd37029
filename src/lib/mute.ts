import type { ChatRecord, MuteKind } from './records';
import { isTeam } from './rights';

/** The kinds of notification that can stay on in a custom mute, in display order. */
export const MUTE_KINDS: readonly MuteKind[] = [
  'messages',
  'staff',
  'mentions',
  'replies',
  'support',
  'private',
  'requests',
  'reports',
  'other',
];

/** The longest timed mute: 365 days. */
export const MUTE_MAX_DURATION = 31_536_000_000;

/** Changes to the user's own settings of a chat; omitted fields stay as they are. */
export interface ChatPrefPatch {
  muted?: boolean;
  mute_mode?: 'all' | 'custom';
  mute_until?: number | null;
  mute_keep?: MuteKind[];
  notify_only?: string[] | null;
  pinned?: boolean;
  anonymous?: boolean;
}

type MuteFields = Pick<ChatRecord, 'muted' | 'mute' | 'notify_only' | 'pinned' | 'anonymous'>;

const TEAM_KINDS: readonly MuteKind[] = ['support', 'requests', 'reports'];

/** Some kinds are sent only to the team of a community. */
export const allowsMuteKind = (chat: ChatRecord, kind: MuteKind): boolean =>
  !TEAM_KINDS.includes(kind) ||
  (isTeam(chat) && chat.kind !== 'support' && chat.kind !== 'dm' && !chat.parent);

const UNMUTED = { muted: false, mute: { mode: 'legacy' as const, until: null, keep: [] } };

/** The changed fields of the chat record, shown until the server answers. */
export function currentMutePatch(patch: ChatPrefPatch): Partial<MuteFields> {
  const local: Partial<MuteFields> = {};
  if (patch.pinned !== undefined) local.pinned = patch.pinned;
  if (patch.anonymous !== undefined) local.anonymous = patch.anonymous;
  if (patch.notify_only !== undefined) {
    return { ...local, ...UNMUTED, notify_only: patch.notify_only };
  }
  if (patch.muted === undefined) return local;
  if (!patch.muted) return { ...local, ...UNMUTED };
  const { mute_mode: mode = 'legacy', mute_until: until = null, mute_keep: keep = [] } = patch;
  return { ...local, muted: true, mute: { mode, until, keep }, notify_only: null };
}

/** Unmutes the chat if its mute has ended; otherwise returns the same object. */
export const expireChatMute = (chat: ChatRecord, now: number): ChatRecord =>
  chat.muted && chat.mute?.until && chat.mute.until <= now ? { ...chat, muted: false } : chat;

export const nextMuteExpiry = (chats: readonly ChatRecord[]): number =>
  chats.reduce(
    (next, chat) => (chat.muted && chat.mute?.until ? Math.min(next, chat.mute.until) : next),
    Infinity,
  );

const AT_ONCE = 4;

export interface MuteOutcome {
  total: number;
  failed: { id: string; error: unknown }[];
}

/** Changes many chats, a few at a time. Continues after failures and returns them. */
export async function applyMuteToChats(
  chats: readonly ChatRecord[],
  patch: ChatPrefPatch,
  setPref: (chatId: string, patch: ChatPrefPatch) => Promise<unknown>,
): Promise<MuteOutcome> {
  const outcome: MuteOutcome = { total: chats.length, failed: [] };
  for (let start = 0; start < chats.length; start += AT_ONCE) {
    await Promise.all(
      chats.slice(start, start + AT_ONCE).map(async (chat) => {
        const keep = patch.mute_keep?.filter((kind) => allowsMuteKind(chat, kind));
        try {
          await setPref(chat.id, keep ? { ...patch, mute_keep: keep } : patch);
        } catch (error) {
          outcome.failed.push({ id: chat.id, error });
        }
      }),
    );
  }
  return outcome;
}
