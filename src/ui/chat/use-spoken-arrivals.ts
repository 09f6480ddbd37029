import { useEffect, useRef } from 'react';
import { countLabel, labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { announce } from '@/platform/announce';
import { useScreenFocus } from '../kit';
import { wordsOf } from '../message/speech';
import type { MessageRow, TimelineRow } from './timeline-rows';

/** If more arrive at once, only their number is announced. */
const SPOKEN = 3;

type Spoken = Pick<MessageRow, 'type' | 'key' | 'm' | 'own'>;
type Row = Spoken | Exclude<TimelineRow, MessageRow>;

export const sentenceOf = ({ m }: Spoken): string =>
  labelled(localizeDisplayName(m.sender.name), wordsOf(m));

/** New messages of others, below the last known row. */
export function arrivals(before: readonly Row[], rows: readonly Row[]): Spoken[] {
  const news: Spoken[] = [];
  for (let index = rows.length - 1; index >= 0; index -= 1) {
    const row = rows[index]!;
    if (row.type !== 'msg' || row.m.seq === null) continue; // the user's own, still on its way
    if (before.some(({ key }) => key === row.key)) return news;
    if (!row.own) news.unshift(row);
  }
  return before.length === 0 ? news : []; // in another window, no message is known to be new
}

/**
 * Announces new messages to screen readers while the chat, or its voice room, is in front. `rows`:
 * undefined while the window doesn't reach the newest messages.
 */
export function useSpokenArrivals(rows: readonly Row[] | undefined): void {
  const isInFront = useScreenFocus();
  const heard = useRef<readonly Row[]>(undefined);
  useEffect(() => {
    const before = heard.current;
    heard.current = rows;
    if (!before || !rows || !isInFront) return;
    const news = arrivals(before, rows);
    if (news.length > SPOKEN) announce(countLabel(news.length, 'message'));
    else for (const row of news) announce(sentenceOf(row));
  }, [rows, isInFront]);
}
