import { useState } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { scheduleText } from '@/lib/store';
import { sessionMap } from '@/lib/store/session/session-memory';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { whenLabel } from '../../common/ScheduleSheet';
import type { ComposerState } from './use-composer';

interface Attempt {
  id: string;
  sendAt: number;
}

/**
 * Requests without success, by what they ask for. Asked for again, even by somebody who was away meanwhile, a text has
 * the same id and isn't scheduled twice.
 */
const attempts = sessionMap<string, Attempt[]>();

/** "In 1 hour" is a few minutes later when it is tried again, and means the same. Times chosen by hand lie further apart. */
const SAME_TIME_MS = 15 * 60_000;

/** Hands texts to the server that it posts later. */
export function useSchedule(composer: ComposerState) {
  const { chatId, options, privateContext, submittedRef, letGo } = composer;
  const [scheduling, setScheduling] = useState(false);

  async function schedule(chosen: number): Promise<void> {
    const { text, replyTo } = options;
    if (privateContext || scheduling || submittedRef.current || !text) return;
    const request = JSON.stringify([chatId, text, replyTo?.seq ?? null]);
    const failed = attempts.get(request) ?? [];
    const again = failed.find(({ sendAt }) => Math.abs(sendAt - chosen) < SAME_TIME_MS);
    const attempt = again ?? { id: randomUUID(), sendAt: chosen };
    if (!again) attempts.set(request, [...failed, attempt]);
    setScheduling(true);
    try {
      await scheduleText(chatId, { text, replyTo, ...attempt });
      attempts.set(
        request,
        (attempts.get(request) ?? []).filter((one) => one !== attempt),
      );
    } catch (error) {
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
