import { t, type TextKey } from '@/i18n';
import { personName, systemMessageText } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';

const LONGEST_STRIP = 30;

/** What stands for a message that isn't a text. */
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

/** The latest that the server has accepted, oldest first. */
export const latestLines = (messages: readonly MessageRecord[]): MessageRecord[] =>
  messages.filter(({ seq, kind }) => !!seq && kind !== 'deleted').slice(-LONGEST_STRIP);

export function lineOf({ kind, text, sender }: MessageRecord): { name: string; text: string } {
  const name = sender.title || personName(sender);
  if (kind === 'system') return { name: '', text: systemMessageText(text, name) };
  const sign = SIGNS[kind];
  return { name, text: sign ? t(sign) : text || t('room.messageId') };
}
