import { useState } from 'react';
import { t } from '@/i18n';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { sameText } from '@/lib/deeds';
import { errText } from '@/lib/error-texts';
import { scheduleText, useStore } from '@/lib/store';
import { sessionMap } from '@/lib/store/session/session-memory';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { whenLabel } from '../../common/ScheduleSheet';
import type { ComposerState } from './use-composer';

interface Attempt {
  id: string;
  text: string;
  reply: number | null;
  sendAt: number;
}

/**
 * By chat, what was sent without success: the server may have it all the same. Asked for again, even by somebody who was
 * away meanwhile, a text has the same id and isn't scheduled twice; one that was corrected since takes the other's place.
 */
const attempts = sessionMap<string, readonly Attempt[]>();

/** "In 1 hour" is a few minutes later when it is tried again, and means the same. Times chosen by hand lie further apart. */
const SAME_TIME_MS = 15 * 60_000;

/** No list promises the id that a text went out with: it is known by its words and its time. */
async function takeBack(chatId: string, outdated: readonly Attempt[]): Promise<void> {
  if (outdated.length === 0) return;
  const { scheduled } = await ask('GET /chats/:id/scheduled', { id: chatId });
  const me = useStore.getState().me?.id;
  for (const { id, sender, text, send_at } of scheduled) {
    const isOutdated = outdated.some((one) => one.sendAt === send_at && sameText(one.text, text));
    if (isOutdated && sender?.id === me)
      await carryOut('DELETE /chats/:id/scheduled/:sid', { id: chatId, sid: id });
  }
}

/** Hands texts to the server that it posts later. */
export function useSchedule(composer: ComposerState) {
  const { chatId, options, privateContext, submittedRef, letGo } = composer;
  const [scheduling, setScheduling] = useState(false);

  async function schedule(chosen: number): Promise<void> {
    const { text, replyTo } = options;
    if (privateContext || scheduling || submittedRef.current || !text) return;
    const reply = replyTo?.seq ?? null;
    const failed = attempts.get(chatId) ?? [];
    const again = failed.find(
      (one) =>
        one.text === text && one.reply === reply && Math.abs(one.sendAt - chosen) < SAME_TIME_MS,
    );
    const attempt = again ?? { id: randomUUID(), text, reply, sendAt: chosen };
    setScheduling(true);
    try {
      await takeBack(
        chatId,
        failed.filter((one) => one !== again),
      );
      attempts.set(chatId, [attempt]);
      await scheduleText(chatId, { ...attempt, replyTo });
      attempts.delete(chatId);
    } catch (error) {
      if (isRefusal(error)) attempts.delete(chatId);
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
