import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { isRefusal } from './api-error';
import { ask } from './ask';
import { useFeature } from './features';
import type { AssistantRecord } from './records';
import { useStore } from './store';
import { sessionMap } from './store/session/session-memory';

const REPEAT_MS = 30_000;

/** The latest answers, so that a chat that opens again has its bot at once. */
const known = sessionMap<string, AssistantRecord | null>();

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
  /** What an answer was asked for: it counts for nothing else. */
  const question = JSON.stringify([chatId, userId, isSwitchedOn]);
  const [answer, setAnswer] = useState<{ question: string; bot: AssistantRecord | null }>();

  useFocusEffect(
    useCallback(() => {
      if (!chatId || !userId) return undefined;
      let isWanted = true;
      const learn = (bot: AssistantRecord | null) => {
        if (!isWanted) return;
        known.set(question, bot);
        setAnswer({ question, bot });
      };
      const look = () => {
        ask('GET /chats/:id/bot-info', { id: chatId }).then(
          (info) => learn(info?.bot ?? null),
          // Where an answer is only lost, what was known stands until the next one.
          (error) => isRefusal(error) && learn(null),
        );
      };
      look();
      const timer = setInterval(look, REPEAT_MS);
      return () => {
        isWanted = false;
        clearInterval(timer);
        setAnswer(undefined);
      };
    }, [chatId, question, userId]),
  );

  const bot = answer?.question === question ? answer.bot : (known.get(question) ?? null);
  return mode === 'settings' || bot?.can_ask === true ? bot : null;
}
