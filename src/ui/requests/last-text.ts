import { t } from '@/i18n';
import type { PrivateRequestRecord } from '@/lib/records';

/** The latest text of a request, or a notice if it is hidden. */
export function lastText({ messages }: Pick<PrivateRequestRecord, 'messages'>): string | undefined {
  const last = messages.at(-1);
  return last?.hidden ? t('Bubble.contentHiddenUnderCommunityRulesBubble') : last?.text;
}
