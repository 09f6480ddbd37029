import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useState } from 'react';
import { isRefusal } from './api-error';
import { ask } from './ask';
import { kvGet, kvKeep } from './db';
import { useFeature } from './features';
import type { AssistantRecord } from './records';
import { useStore } from './store';
import { afterPaint } from './store/session/after-paint';

const REPEAT_MS = 30_000;

interface Answer {
  /** Chat, user and feature switch it was fetched for; it is valid only for these. */
  question: string;
  bot: AssistantRecord | null;
}

/** The latest answers are kept on the device, so that a reopened chat shows its bot at once. */
const keptAs = (chatId: string) => `assistant:${chatId}`;

/**
 * The support bot of a chat, or null. Polls while the caller's screen is focused. With "ask",
 * returns only a bot that members may ask.
 */
export function useAssistant(
  chatId: string | null | undefined,
  mode: 'settings' | 'ask' = 'settings',
): AssistantRecord | null {
  const userId = useStore(({ me }) => me?.id);
  const isSwitchedOn = useFeature('ai_assistant_setup');
  const question = JSON.stringify([chatId, userId, isSwitchedOn]);
  const [answer, setAnswer] = useState<Answer>();

  useFocusEffect(
    useCallback(() => {
      if (!chatId || !userId) return undefined;
      let isWanted = true;
      const learn = (bot: AssistantRecord | null) => {
        if (!isWanted) return;
        kvKeep(keptAs(chatId), bot && { question, bot });
        setAnswer({ question, bot });
      };
      const look = () => {
        ask('GET /chats/:id/bot-info', { id: chatId }).then(
          (info) => learn(info?.bot ?? null),
          // After a lost answer, the known bot stays until the next poll.
          (error) => isRefusal(error) && learn(null),
        );
      };
      const callOff = afterPaint(look);
      const timer = setInterval(look, REPEAT_MS);
      return () => {
        isWanted = false;
        callOff();
        clearInterval(timer);
        setAnswer(undefined);
      };
    }, [chatId, question, userId]),
  );

  const kept = chatId ? kvGet<Answer>(keptAs(chatId)) : null;
  const bot = [answer, kept].find((one) => one?.question === question)?.bot ?? null;
  return mode === 'settings' || bot?.can_ask === true ? bot : null;
}
