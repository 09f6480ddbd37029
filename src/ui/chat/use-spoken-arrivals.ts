import { useEffect, useRef } from 'react';
import { countLabel, labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { announce } from '@/platform/announce';
import { useScreenFocus } from '../kit';
import { wordsOf } from '../message/speech';
import type { MessageRow, TimelineRow } from './timeline-rows';

/** More at once are only counted: nobody listens to a whole page. */
const SPOKEN = 3;

type Spoken = Pick<MessageRow, 'type' | 'key' | 'm' | 'own'>;
type Row = Spoken | Exclude<TimelineRow, MessageRow>;

export const sentenceOf = ({ m }: Spoken): string =>
  labelled(localizeDisplayName(m.sender.name), wordsOf(m));

/** What others have written below all that was there before. */
export function arrivals(before: readonly Row[], rows: readonly Row[]): Spoken[] {
  const news: Spoken[] = [];
  for (let index = rows.length - 1; index >= 0; index -= 1) {
    const row = rows[index]!;
    if (row.type !== 'msg' || row.m.seq === null) continue; // the user's own, still on its way
    if (before.some(({ key }) => key === row.key)) return news;
    if (!row.own) news.unshift(row);
  }
  return before.length === 0 ? news : []; // of another window, nothing is known to be new
}

/** Has a screen reader say what arrives while the chat, or its voice room, is in front. `rows`: undefined while they aren't the newest. */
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
