import { systemMessageText } from '@/i18n/server';
import { textDirection } from '@/i18n/text';
import type { MessageRecord } from '@/lib/records';
import { NoticePill } from './NoticePill';

/** An event in the chat. In a support chat it names nobody. */
export function SystemLine({ m, support }: { m: MessageRecord; support: boolean }) {
  // The sentence decides the text direction, not the name before it.
  const writingDirection = textDirection(systemMessageText(m.text));
  return (
    <NoticePill style={{ writingDirection }}>
      {systemMessageText(m.text, support ? undefined : m.sender.name)}
    </NoticePill>
  );
}
