import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '@/i18n';
import { isRefusal } from '@/lib/api-error';
import { inTurn } from '@/lib/carry-out';
import { flushWrites } from '@/lib/db';
import { errText } from '@/lib/error-texts';
import {
  arrived,
  attemptsIn,
  forgetAttempts,
  noteAttempt,
  takeBack,
} from '@/lib/schedule-attempts';
import { scheduleText } from '@/lib/store';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { whenLabel } from '../../common/ScheduleSheet';
import type { ComposerState } from './use-composer';

/** "In 1 hour" is a few minutes later when it is tried again, and means the same. Times chosen by hand lie further apart. */
const SAME_TIME_MS = 15 * 60_000;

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
    // The app may have been closed before it heard that the text was scheduled: then that still stands in the field.
    const attempts = attemptsIn(chatId);
    const look = async () => {
      if ((await arrived(chatId, attempts)).length > 0) settleArrived(attempts);
    };
    look().catch(() => undefined); // then it is known when the same is scheduled again
  }, [chatId]);

  async function schedule(chosen: number): Promise<void> {
    const { text, replyTo } = options;
    if (privateContext || scheduling || submittedRef.current || !text) return;
    const reply = replyTo?.seq ?? null;
    const failed = attemptsIn(chatId);
    const again = failed.find(
      (one) =>
        one.text === text && one.reply === reply && Math.abs(one.sendAt - chosen) < SAME_TIME_MS,
    );
    const attempt = again ?? { id: randomUUID(), chatId, text, reply, sendAt: chosen };
    const outdated = failed.filter((one) => one !== again);
    const work = async () => {
      await takeBack(chatId, outdated);
      noteAttempt(attempt);
      await flushWrites().catch(() => undefined);
      await scheduleText(chatId, { ...attempt, replyTo });
    };
    setScheduling(true);
    try {
      // One that began before somebody left the chat and came back may still be on its way.
      await inTurn(`scheduling in ${chatId}`, work);
      forgetAttempts([attempt]);
    } catch (error) {
      if (isRefusal(error)) forgetAttempts([attempt]);
      toast(errText(error), 'err');
      return;
    } finally {
      setScheduling(false);
    }
    submittedRef.current = true;
    letGo(options);
    toast(t('chat.scheduledToSendId', { arg1: whenLabel(attempt.sendAt) }));
  }
  return { scheduling, schedule };
}
