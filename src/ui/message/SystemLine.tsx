import { systemMessageText } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';
import { NoticePill } from './NoticePill';

/** Something that happened in the chat. In a support chat it is told without a name. */
export const SystemLine = ({ m, support }: { m: MessageRecord; support: boolean }) => (
  <NoticePill>{systemMessageText(m.text, support ? undefined : m.sender.name)}</NoticePill>
);
