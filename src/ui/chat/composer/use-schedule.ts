import { useRef, useState } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { scheduleText } from '@/lib/store';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { whenLabel } from '@/ui/ScheduleSheet';
import type { ComposerState } from './use-composer';

/** Hands texts to the server that it posts later. */
export function useSchedule({ chatId, envelope, submittedRef, letGo }: ComposerState) {
  const [scheduling, setScheduling] = useState(false);
  /** What was asked for last without success: asked again, it has the same id and isn't scheduled twice. */
  const attempt = useRef<{ request: string; id: string }>(undefined);

  async function schedule(sendAt: number): Promise<void> {
    const { text, replyTo } = envelope;
    if (scheduling || submittedRef.current || !text) return;
    const request = JSON.stringify([chatId, text, sendAt, replyTo?.seq ?? null]);
    if (attempt.current?.request !== request) attempt.current = { request, id: randomUUID() };
    setScheduling(true);
    try {
      await scheduleText(chatId, { text, sendAt, replyTo, id: attempt.current.id });
      attempt.current = undefined;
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
