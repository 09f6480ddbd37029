import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import {
  arrived,
  attemptsIn,
  deleteReplaced,
  forgetAttempts,
  scheduleInPlace,
} from '@/lib/schedule-attempts';
import { toast } from '@/lib/toast';
import { whenLabel } from '../../common/ScheduleSheet';
import type { ComposerState } from './use-composer';

/** Schedules texts, which the server posts later. */
export function useSchedule(composer: ComposerState) {
  const { chatId, options, privateContext, submittedRef, clearSent } = composer;
  const [scheduling, setScheduling] = useState(false);

  const settleArrived = useEffectEvent((attempts: ReturnType<typeof attemptsIn>) => {
    const { text, replyTo } = options;
    const isHeld = attempts.some(
      (one) => one.text === text && one.reply === (replyTo?.seq ?? null),
    );
    if (text && !isHeld) return; // edited since: replaces the scheduled text when it is scheduled
    forgetAttempts(attempts);
    if (isHeld) clearSent(options);
  });
  useEffect(() => {
    deleteReplaced(chatId, true).catch(() => undefined);
    // If the app closed before the server's answer, the scheduled text is still in the field.
    const attempts = attemptsIn(chatId);
    const look = async () => {
      if ((await arrived(chatId, attempts)).length > 0) settleArrived(attempts);
    };
    look().catch(() => undefined); // checked again when the same text is scheduled
  }, [chatId]);

  async function schedule(sendAt: number): Promise<void> {
    const { text, replyTo } = options;
    if (privateContext || scheduling || submittedRef.current || !text) return;
    setScheduling(true);
    try {
      await scheduleInPlace(chatId, { text, sendAt, replyTo });
    } catch (error) {
      toast(errText(error), 'err');
      return;
    } finally {
      setScheduling(false);
    }
    submittedRef.current = true;
    clearSent(options);
    toast(t('chat.scheduledToSendId', { arg1: whenLabel(sendAt) }));
  }
  return { scheduling, schedule };
}
