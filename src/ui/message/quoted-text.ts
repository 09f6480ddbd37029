import { t } from '@/i18n';
import { localizePreview, localizeSystem, storedMediaPreview } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';

function nameOf(kind: MessageRecord['kind']): string {
  if (kind === 'deleted') return t('Bubble.thisMessageWasDeletedBubble');
  return kind === 'gif' ? t('Bubble.gifBubble') : localizePreview(storedMediaPreview(kind) ?? '');
}

/** One line that stands for a message elsewhere: in an answer, say. One without words is called what it is. */
export function quotedText({ kind, text }: Pick<MessageRecord, 'kind' | 'text'>): string {
  if (!text) return nameOf(kind);
  if (kind === 'system') return localizeSystem(text);
  if (kind === 'image') return `📷 ${text}`;
  return kind === 'voice' ? `${t('chat.voiceMessageId')} ${text}` : text;
}
