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
  /** What it was asked for: it counts for nothing else. */
  question: string;
  bot: AssistantRecord | null;
}

/** The latest answers are kept, so that a chat that opens again has its bot at once. */
const keptAs = (chatId: string) => `assistant:${chatId}`;

/**
 * The support bot of a chat, asked for again and again while the caller's screen is in front; null without one.
 * With "ask", only a bot that members may ask.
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
          // Where an answer is only lost, what was known stands until the next one.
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
