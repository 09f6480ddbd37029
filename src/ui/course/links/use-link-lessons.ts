/*
 * Holds the form for adding lessons from links, singly or as a list, and takes it through two
 * steps. `look` turns the typed text into rows, has the server check those without a fault and
 * stores the result as the preview. `save` then creates the lessons from that preview, not from
 * the text. Editing or switching the mode clears the stored preview, and without one `save` does
 * nothing.
 */
import { useState } from 'react';
import { formatNumber, t } from '@/i18n';
import { ask } from '@/lib/ask';
import { toast } from '@/lib/toast';
import { goBack, useChange } from '../../kit';
import { useNewLessons } from '../manage/use-new-lessons';
import { type LinkLessonRow, linkRow, linkRows, withAnswers } from './link-rows';

const MOST_ROWS = 100;
const EMPTY = { source_url: '', title: '', about: '', section: '', list: '' };

async function checkLinks(chatId: string, rows: LinkLessonRow[]): Promise<LinkLessonRow[]> {
  const lessons = rows
    .filter(({ error }) => error === undefined)
    .map(({ lesson }) => ({ source_url: lesson.source_url }));
  // If every row has a fault already, the server isn't asked and the preview shows those faults.
  if (lessons.length === 0) return rows;
  const { lessons: links } = await ask('POST /chats/:id/lessons/preview', {
    id: chatId,
    body: { lessons },
  });
  // Answers are matched by position among the rows sent: if row 2 of 3 has a fault, `links[1]`
  // belongs to row 3.
  return withAnswers(rows, links);
}

/** Lessons that are typed, checked in a preview, and saved as previewed. */
export function useLinkLessons(chatId: string) {
  const { makeLink, makeAll } = useNewLessons(chatId);
  const [typed, setTyped] = useState(EMPTY);
  const [isList, setIsList] = useState(false);
  const [preview, setPreview] = useState<LinkLessonRow[] | null>(null);
  const [isBusy, change] = useChange();

  /** Any edit drops the preview, which no longer fits the text. */
  const write = (part: Partial<typeof EMPTY>) => {
    setPreview(null);
    setTyped((old) => ({ ...old, ...part }));
  };
  const choose = (list: boolean) => {
    setPreview(null);
    setIsList(list);
  };

  const look = () => {
    const { list, ...single } = typed;
    const rows = isList ? linkRows(list, typed.section) : [linkRow(1, single)];
    if (rows.length === 0) return toast(t('course.links.emptyList'), 'err');
    if (rows.length > MOST_ROWS) {
      return toast(t('course.links.tooManyRows', { count: formatNumber(MOST_ROWS) }), 'err');
    }
    setPreview(null);
    return void change(() => checkLinks(chatId, rows), { done: (checked) => setPreview(checked) });
  };

  const save = () => {
    if (!preview || preview.some(({ error }) => error !== undefined)) return;
    const lessons = preview.map(({ lesson }) => lesson);
    // `lessons[0]` exists, because `look` stops at zero rows and `withAnswers` keeps their number.
    void change<unknown>(() => (isList ? makeAll(lessons) : makeLink(lessons[0]!)), {
      done: (_, stays) => {
        if (!stays()) return;
        toast(t('course.links.saved', { count: formatNumber(lessons.length) }));
        goBack();
      },
    });
  };
  return { typed, write, isList, choose, preview, isBusy, look, save };
}
