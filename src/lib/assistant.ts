import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { api, path } from './api';
import { useFeature } from './features';
import type { AssistantAnswer, AssistantRecord } from './records';
import { useStore } from './store';

const REPEAT_MS = 30_000;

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
      const ask = async () => {
        const info = await api<AssistantAnswer | null>(
          'GET',
          path`/chats/${chatId}/bot-info`,
        ).catch(() => null);
        if (isWanted) setAnswer({ question, bot: info?.bot ?? null });
      };
      void ask();
      const timer = setInterval(() => void ask(), REPEAT_MS);
      return () => {
        isWanted = false;
        clearInterval(timer);
        setAnswer(undefined);
      };
    }, [chatId, question, userId]),
  );

  const bot = answer?.question === question ? answer.bot : null;
  return mode === 'settings' || bot?.can_ask === true ? bot : null;
}
