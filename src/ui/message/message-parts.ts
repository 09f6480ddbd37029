/** Rules for the parts of a bubble and their sizes. */
import { isRTL, t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { type EmojiPart, onlyEmoji, splitEnts, type TextPart } from '@/lib/emoji';
import { errText } from '@/lib/error-texts';
import { mediaUrl } from '@/lib/media';
import type { MessageRecord } from '@/lib/records';
import { quotedText } from './quoted-text';

/** Where a message's file is: on the device while it is being sent, then at the server. */
export const mediaAddress = ({ local_uri, media }: MessageRecord): string | undefined =>
  local_uri || (media?.key ? mediaUrl(media.key) : undefined);

export type MessageView =
  | 'image'
  | 'video'
  | 'video in preparation'
  | 'voice'
  | 'file'
  | 'gif'
  | 'lesson'
  | 'promo'
  | 'poll'
  | 'signal';

/** The view that a message has besides its text. */
export function viewOf(message: MessageRecord): MessageView | null {
  const { kind, media, hidden } = message;
  const file = mediaAddress(message);
  switch (kind) {
    case 'image':
    case 'voice':
      return file ? kind : null;
    case 'video':
      if (!file) return null;
      return media?.video_state === 'processing' ? 'video in preparation' : kind;
    case 'file':
      return file && !media?.expired ? kind : null;
    case 'gif':
    case 'sticker':
      return media?.url && !hidden ? 'gif' : null;
    case 'lesson':
      return media?.lesson_id && !hidden ? kind : null;
    case 'promo':
      return media?.chat_id && !hidden ? kind : null;
    case 'poll':
      return message.poll ? kind : null;
    case 'signal':
      return message.signal ? kind : null;
    case 'text':
    case 'system':
    case 'deleted':
      return null;
    default:
      kind satisfies never; // a new kind belongs above
      return null; // from a newer server
  }
}

/** The server's own line under an advertisement, which the card already says. */
const PROMO_MARK = '📣';

export function hasText({ kind, text, hidden }: MessageRecord): boolean {
  if (!text || hidden || kind === 'deleted' || kind === 'poll' || kind === 'signal') return false;
  return !(kind === 'promo' && text.startsWith(PROMO_MARK));
}

const KEEPS_ITS_WORDS: readonly string[] = ['deleted', 'poll', 'signal'];

export const isEdited = ({ kind, edited_at }: MessageRecord): boolean =>
  edited_at != null && !KEEPS_ITS_WORDS.includes(kind);

/** The server doesn't have the message yet, or not with these words. */
export const isOnItsWay = ({ status, saving }: MessageRecord): boolean =>
  status === 'pending' || !!saving;

/** Where a message was forwarded from. */
export const forwardLine = ({ kind, fwd }: MessageRecord): string | null =>
  fwd && kind !== 'deleted'
    ? t('Bubble.forwardedFromBubble', {
        name: localizeDisplayName(fwd.name),
        arg2: fwd.chat ? ` · ${fwd.chat}` : '',
      })
    : null;

/** Whom or what a message answers. */
export const answerLine = ({ kind, reply_preview: answered }: MessageRecord): string | null =>
  answered && kind !== 'deleted'
    ? t('chat.replyToId', {
        arg1:
          answered.kind === 'system' ? quotedText(answered) : localizeDisplayName(answered.name),
      })
    : null;

/** Why a message stays unsent, as far as the server has said so. */
export const failureText = ({ refusal }: MessageRecord): string =>
  [
    t('Bubble.couldntSendTapToRetryBubble'),
    ...(refusal ? [errText(new ApiError(403, refusal))] : []),
  ].join('\n');

const BIG = 60;
const LESS_BIG = 44;
const FEW_PARTS = 3;

/** A message of one to three emoji and nothing else shows them big. */
export function bigEmoji(message: MessageRecord): { size: number; emoji: EmojiPart[] } | null {
  if (message.kind !== 'text' || message.hidden || !message.ents) return null;
  const parts: TextPart[] = splitEnts(message.text, message.ents);
  if (!onlyEmoji(parts)) return null;
  return {
    size: parts.length > FEW_PARTS ? LESS_BIG : BIG,
    emoji: parts.filter((part) => typeof part !== 'string'),
  };
}

/** The height of a picture at this width: by its aspect ratio, within limits. */
export const tileHeight = (
  width: number,
  shape: { w: number; h: number; otherwise: number },
  least: number,
  most: number,
): number => {
  const ratio = shape.w > 0 && shape.h > 0 ? shape.w / shape.h : shape.otherwise;
  return Math.max(least, Math.min(most, width / ratio));
};

/** "pdf" of "notes.pdf", as the label of a file. */
export const fileTag = (name: string): string =>
  name
    .slice(name.lastIndexOf('.') + 1)
    .slice(0, 4)
    .toUpperCase();

const TAIL = 4;

/** Bubbles don't mirror: the user's own have their small corner at the right in every language. */
export const boxCorners = (corner: number, mine: boolean, isLast: boolean) => ({
  borderRadius: corner,
  ...(isLast && { [mine === isRTL ? 'borderBottomStartRadius' : 'borderBottomEndRadius']: TAIL }),
});
