import { useRef, useState } from 'react';
import { errText } from '@/lib/error-texts';
import type { MessageRecord } from '@/lib/records';
import { scheduleText } from '@/lib/store';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';

/** Hands texts to the server that it posts later. */
export function useSchedule(chatId: string) {
  const [isRunning, setIsRunning] = useState(false);
  /** What was asked for last without success: asked again, it has the same id and isn't scheduled twice. */
  const attempt = useRef<{ request: string; id: string }>(undefined);

  async function schedule(
    text: string,
    sendAt: number,
    reply: MessageRecord | null,
  ): Promise<boolean> {
    const request = JSON.stringify([chatId, text, sendAt, reply?.seq ?? null]);
    if (attempt.current?.request !== request) attempt.current = { request, id: randomUUID() };
    setIsRunning(true);
    try {
      await scheduleText(chatId, { text, sendAt, replyTo: reply, id: attempt.current.id });
      attempt.current = undefined;
      return true;
    } catch (error) {
      toast(errText(error), 'err');
      return false;
    } finally {
      setIsRunning(false);
    }
  }
  return { isRunning, schedule };
}
