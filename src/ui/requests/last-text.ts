import { t } from '@/i18n';
import type { PrivateRequestRecord } from '@/lib/records';

/** What the writer of a request has added last, as it may be shown. */
export function lastText({ messages }: Pick<PrivateRequestRecord, 'messages'>): string | undefined {
  const last = messages.at(-1);
  return last?.hidden ? t('Bubble.contentHiddenUnderCommunityRulesBubble') : last?.text;
}
