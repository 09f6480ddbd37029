import { t } from '@/i18n';
import { localizePreview, localizeSystem, storedMediaPreview } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';

/** Kinds that are never named, because their content says what they are. */
const NAMELESS: readonly string[] = ['text', 'system', 'promo'];

function nameOf(kind: MessageRecord['kind']): string {
  if (kind === 'deleted') return t('Bubble.thisMessageWasDeletedBubble');
  if (kind === 'gif') return t('Bubble.gifBubble');
  const preview = storedMediaPreview(kind);
  if (preview !== undefined) return localizePreview(preview);
  return NAMELESS.includes(kind) ? '' : t('Bubble.fromANewerVersion');
}

/** A message in one line, as in a reply's quote. Without text it is the name of its kind. */
export function quotedText({ kind, text }: Pick<MessageRecord, 'kind' | 'text'>): string {
  if (!text) return nameOf(kind);
  if (kind === 'system') return localizeSystem(text);
  if (kind === 'image') return `📷 ${text}`;
  return kind === 'voice' ? `${t('chat.voiceMessageId')} ${text}` : text;
}
