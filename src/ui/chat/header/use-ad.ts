import { useEffect, useState } from 'react';
import { useAdsInfo } from '@/lib/ads/info';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { kvGet, kvKeep } from '@/lib/db';
import { useFeature } from '@/lib/features';
import type { AdRecord, ChatRecord } from '@/lib/records';
import { useInTurn } from '../bars-turn';

/** Who has had it before their eyes for so long has seen it. */
const SEEN_MS = 2_000;

/** The latest answers are kept, so that the room of an advertisement is there when its chat opens again. */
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
  /** Somebody may be reading the messages: an advertisement that comes now takes no room from them. */
  isRead: boolean;
  /** The top of the messages may be covered. */
  isTopFree: boolean;
}

export interface ShownAd {
  ad: AdRecord;
  /** It came late, and lies over the top of the messages until the chat is left. */
  isOver: boolean;
  isStill: boolean;
  /** The server no longer has it: it closes as if the reader had closed it. */
  isWithdrawn: boolean;
}

/** The advertisement in a chat, for members of chats that don't cost anything. The server is told once it was seen. */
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
  const [hasRoom, isStill] = useInTurn(latest !== null, isRead);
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
