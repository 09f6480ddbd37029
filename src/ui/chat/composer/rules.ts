/** Rules for what the composer allows. */
import { t } from '@/i18n';
import { clock, dayLabel } from '@/i18n/format';

/** What the user may do in the chat. */
export interface WritingRights {
  /** The chat takes messages from this user. */
  canSend: boolean;
  isChannel: boolean;
  isMember: boolean;
  isTeam: boolean;
  writeBanned: boolean;
  mutedUntil: number | null;
  textOff: boolean;
  mediaOff: boolean;
  /** Videos, files and voice notes are allowed. */
  richMedia: boolean;
  /** The chat is a support chat or belongs to another chat. */
  restricted: boolean;
}

export type Bar =
  | { kind: 'notifications' }
  | { kind: 'blocked'; why: string }
  | { kind: 'writing' };

/** Which bar stands below the timeline. */
export function barFor(rights: WritingRights): Bar {
  const { canSend, restricted, writeBanned, mutedUntil, textOff, mediaOff } = rights;
  if (rights.isChannel && rights.isMember && !rights.isTeam) return { kind: 'notifications' };
  if (writeBanned) return { kind: 'blocked', why: banText(mutedUntil) };
  if (!canSend) {
    const why = t(restricted ? 'private.supportClosed' : 'chat.youArentAMemberOfThisGroupId');
    return { kind: 'blocked', why };
  }
  if (textOff && mediaOff) return { kind: 'blocked', why: t('chat.onlyAdminsCanWriteMessagesId') };
  return { kind: 'writing' };
}

const banText = (until: number | null): string =>
  until
    ? t('chat.anAdminHasMutedYouUntilId', { arg1: dayLabel(until), arg2: clock(until) })
    : t('chat.anAdminHasMutedYouInThisId');

export const LONGEST_TEXT = 4_000;

/** Seconds until slow mode lets the user send again; 0 when it does. */
export function secondsLeft(slow: number, lastSend: number | undefined, now: number): number {
  if (lastSend === undefined) return 0;
  return Math.max(0, Math.ceil((lastSend + slow * 1000 - now) / 1000));
}

const LINK = /(?:https?:\/\/|www\.)\S/i;

/** Why a new text can't be sent; null if it can. Edits are left to the server. */
export function textRefusal(
  text: string,
  { textOff, mediaOff, richMedia }: Pick<WritingRights, 'textOff' | 'mediaOff' | 'richMedia'>,
): string | null {
  if (textOff) return t('chat.onlyAdminsCanWriteMessagesId');
  // Only pictures are allowed: the user is a member of an academy's chat.
  if (!richMedia && !mediaOff && LINK.test(text)) return t('chat.onlyAdminsCanSendLinksId');
  return null;
}

/** White space, direction marks and the like. */
const UNSEEN = /^[\s\u00ad\u061c\u200b-\u200f\u202a-\u202e\u2060-\u206f\ufeff]*$/;

/** Whether the text has no visible characters. */
export const isBlankText = (text: string): boolean => UNSEEN.test(text);

/** The button beside the field. */
export type SideButtonKind = 'send' | 'save' | 'voice' | 'camera';

export function sideButton(
  isBlank: boolean,
  isEditing: boolean,
  { mediaOff, richMedia }: Pick<WritingRights, 'mediaOff' | 'richMedia'>,
): SideButtonKind | null {
  if (isEditing) return 'save';
  if (!isBlank) return 'send';
  if (richMedia) return 'voice';
  return mediaOff ? null : 'camera';
}

export interface KeyPress {
  key: string;
  shiftKey?: boolean;
  isComposing?: boolean;
  keyCode?: number;
}

/** Enter sends, except with Shift or while an input method is composing a word. */
export const isSendingKey = ({ key, shiftKey, isComposing, keyCode }: KeyPress): boolean =>
  key === 'Enter' && !shiftKey && !isComposing && keyCode !== 229;
