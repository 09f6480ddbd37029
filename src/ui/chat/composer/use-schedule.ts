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

/** Hands texts to the server that it posts later. */
export function useSchedule(composer: ComposerState) {
  const { chatId, options, privateContext, submittedRef, letGo } = composer;
  const [scheduling, setScheduling] = useState(false);

  const settleArrived = useEffectEvent((attempts: ReturnType<typeof attemptsIn>) => {
    const { text, replyTo } = options;
    const isHeld = attempts.some(
      (one) => one.text === text && one.reply === (replyTo?.seq ?? null),
    );
    if (text && !isHeld) return; // corrected since: it takes the other's place once it is scheduled
    forgetAttempts(attempts);
    if (isHeld) letGo(options);
  });
  useEffect(() => {
    deleteReplaced(chatId, true).catch(() => undefined);
    // The app may have been closed before it heard that the text was scheduled: then that still stands in the field.
    const attempts = attemptsIn(chatId);
    const look = async () => {
      if ((await arrived(chatId, attempts)).length > 0) settleArrived(attempts);
    };
    look().catch(() => undefined); // then it is known when the same is scheduled again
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
    letGo(options);
    toast(t('chat.scheduledToSendId', { arg1: whenLabel(sendAt) }));
  }
  return { scheduling, schedule };
}
