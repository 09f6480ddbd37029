import { useState } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { scheduleText } from '@/lib/store';
import { sessionMap } from '@/lib/store/session-memory';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { whenLabel } from '../../ScheduleSheet';
import type { ComposerState } from './use-composer';

/**
 * The ids of requests without success. Asked for again, even by somebody who was away meanwhile, a text has the same
 * id and isn't scheduled twice.
 */
const attempts = sessionMap<string, string>();

/** Hands texts to the server that it posts later. */
export function useSchedule({ chatId, envelope, submittedRef, letGo }: ComposerState) {
  const [scheduling, setScheduling] = useState(false);

  async function schedule(sendAt: number): Promise<void> {
    const { text, replyTo } = envelope;
    if (scheduling || submittedRef.current || !text) return;
    const request = JSON.stringify([chatId, text, sendAt, replyTo?.seq ?? null]);
    const id = attempts.get(request) ?? randomUUID();
    attempts.set(request, id);
    setScheduling(true);
    try {
      await scheduleText(chatId, { text, sendAt, replyTo, id });
      attempts.delete(request);
    } catch (error) {
      toast(errText(error), 'err');
      return;
    } finally {
      setScheduling(false);
    }
    submittedRef.current = true;
    letGo(envelope);
    toast(t('chat.scheduledToSendId', { arg1: whenLabel(sendAt) }));
  }
  return { scheduling, schedule };
}
