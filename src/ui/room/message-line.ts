import { t, type TextKey } from '@/i18n';
import { personName, systemMessageText } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';

const LONGEST_STRIP = 30;

/** The labels of messages that aren't texts. */
const SIGNS: Partial<Record<MessageRecord['kind'], TextKey>> = {
  image: 'chat.scheduled.photoId',
  voice: 'chat.voiceMessageId',
  video: 'room.videoId',
  signal: 'room.signalId',
  promo: 'room.communityPromotionId',
  poll: 'room.pollId',
  file: 'chat.scheduled.fileId',
  lesson: 'room.lessonId',
};

/**
 * The latest messages that the server has confirmed, oldest first. `from` stays among them, however
 * many follow it.
 */
export function latestLines(messages: readonly MessageRecord[], from?: string): MessageRecord[] {
  const lines = messages.filter(({ seq, kind }) => !!seq && kind !== 'deleted');
  const begin = Math.max(0, lines.length - LONGEST_STRIP);
  const held = lines.findIndex(({ id }) => id === from);
  return lines.slice(held < 0 ? begin : Math.min(held, begin));
}

export function lineOf({ kind, text, sender }: MessageRecord): { name: string; text: string } {
  const name = sender.title || personName(sender);
  if (kind === 'system') return { name: '', text: systemMessageText(text, name) };
  const sign = SIGNS[kind];
  return { name, text: sign ? t(sign) : text || t('room.messageId') };
}
