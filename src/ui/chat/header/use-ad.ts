import { useEffect, useState } from 'react';
import { useAdsInfo } from '@/lib/ads/info';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { kvGet, kvKeep } from '@/lib/db';
import { useFeature } from '@/lib/features';
import type { AdRecord, ChatRecord } from '@/lib/records';
import { useSteadyBar } from '../steady-bars';

/** An advertisement counts as seen after this time on screen. */
const SEEN_MS = 2_000;

/** The latest answer is stored, so that the bar has its room when the chat opens again. */
const keptAs = (chatId: string) => `ad:${chatId}`;

/** Fetched once for each visit. `isEligible`: null while that isn't known. */
function useLatestAd(chatId: string, isEligible: boolean | null) {
  const [answer, setAnswer] = useState<{ ad?: AdRecord | null }>();
  useEffect(() => {
    if (!isEligible) return undefined;
    let isThere = true;
    const receive = (ad?: AdRecord | null) => {
      if (!isThere) return;
      kvKeep(keptAs(chatId), ad);
      setAnswer({ ad });
    };
    ask('GET /chats/:id/ad', { id: chatId }).then(
      ({ ad }) => receive(ad),
      (error: unknown) => {
        if (isRefusal(error)) receive(null);
      },
    );
    return () => {
      isThere = false;
      setAnswer(undefined);
    };
  }, [chatId, isEligible]);
  const latest =
    (isEligible !== false && (answer ? answer.ad : kvGet<AdRecord>(keptAs(chatId)))) || null;
  return { answer, latest };
}

interface Reading {
  /** The user may be reading the messages, so a new advertisement must not move them. */
  isRead: boolean;
  /** The top of the messages may be covered. */
  isTopFree: boolean;
}

export interface ShownAd {
  ad: AdRecord;
  /** It arrived late, and covers the top of the messages until the chat is closed. */
  isOver: boolean;
  isStill: boolean;
  /** The server has withdrawn it. The bar closes as if the user had closed it. */
  isWithdrawn: boolean;
}

/** The advertisement for members of free chats. The server is told once it was seen. */
export function useAd(
  chat: Pick<ChatRecord, 'id' | 'role' | 'paid'>,
  { isRead, isTopFree }: Reading,
): ShownAd | null {
  const { id: chatId } = chat;
  const info = useAdsInfo();
  const mayHaveOne = useFeature('ads') && !chat.paid && chat.role === 'member';
  const { answer, latest } = useLatestAd(chatId, mayHaveOne && info && info.enabled);
  const [last, setLast] = useState(latest);
  if (latest && latest !== last) setLast(latest);
  const [hasRoom, isStill] = useSteadyBar(latest !== null, isRead);
  const [isOver, setOver] = useState(false);
  if (latest && !hasRoom && isTopFree && !isOver) setOver(true);
  const ad = isOver ? latest : hasRoom ? (latest ?? last) : null;

  const seen = ad ? answer?.ad?.id : undefined;
  useEffect(() => {
    if (seen === undefined) return undefined;
    const report = () => ask('POST /ads/:id/view', { id: seen, body: { chat: chatId } });
    const timer = setTimeout(() => void report().catch(() => undefined), SEEN_MS);
    return () => clearTimeout(timer);
  }, [chatId, seen]);
  return ad && { ad, isOver, isStill: isStill && !isOver, isWithdrawn: latest === null };
}
