import { systemMessageText } from '@/i18n/server';
import { textDirection } from '@/i18n/text';
import type { MessageRecord } from '@/lib/records';
import { NoticePill } from './NoticePill';

/** Something that happened in the chat. In a support chat it is told without a name. */
export function SystemLine({ m, support }: { m: MessageRecord; support: boolean }) {
  // The sentence tells where the line begins, not the name before it.
  const writingDirection = textDirection(systemMessageText(m.text));
  return (
    <NoticePill style={{ writingDirection }}>
      {systemMessageText(m.text, support ? undefined : m.sender.name)}
    </NoticePill>
  );
}
