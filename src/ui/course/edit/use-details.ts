import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { tellFailedCheck } from '@/lib/checking';
import { errText } from '@/lib/error-texts';
import type { LessonRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useVisit, type Visit } from '../../kit';
import { hasOwnLink } from '../manage/lesson-state';
import { useNewLessons } from '../manage/use-new-lessons';
import { loadCourse } from '../progress';

interface Details {
  title: string;
  section: string;
  about: string;
  source_url: string;
}

interface DetailsOptions {
  chatId: string;
  lessonId: string;
  lesson?: LessonRecord;
  /** `stays` tells whether the user is still on the screen. */
  onMade: (id: string, stays: Visit) => void;
  reload: () => void;
}

export interface DetailsForm {
  /** The lesson's details, with what was typed since the last save. */
  shown: Details;
  write: (part: Partial<Details>) => void;
  /** The video is played from a link, which can be edited. */
  hasLink: boolean;
  isSaving: boolean;
  /** Returns the lesson's id. If it couldn't be saved, shows the reason and returns null. */
  save: () => Promise<string | null>;
}

const trimmed = ({ title, section, about }: Details) => ({
  title: title.trim(),
  section: section.trim(),
  about: about.trim(),
});

const detailsOf = ({ title, section, about, source_url }: Partial<LessonRecord> = {}): Details => ({
  title: title ?? '',
  section: section ?? '',
  about: about ?? '',
  source_url: source_url ?? '',
});

/** The fields that were changed after `sent` had gone out. */
const since = (now: Partial<Details>, sent: Partial<Details>): Partial<Details> =>
  Object.fromEntries(
    Object.entries(now).filter(([part, text]) => text !== sent[part as keyof Details]),
  );

const hasLeft: Visit = () => false;

export function useDetails(options: DetailsOptions): DetailsForm {
  const { chatId, lessonId, lesson, onMade, reload } = options;
  const visit = useVisit();
  const { makeOne } = useNewLessons(chatId);
  const [typed, setTyped] = useState<Partial<Details>>({});
  const [isSaving, setIsSaving] = useState(false);
  const running = useRef<Promise<string | null>>(undefined);
  /** The last saved details. They count while the course still has the old lesson, `before`. */
  const [saved, setSaved] = useState<{ before?: LessonRecord; details: Details }>();
  const latest = useRef(lesson);
  useEffect(() => {
    latest.current = lesson;
  });
  const held = saved && saved.before === lesson ? saved.details : detailsOf(lesson);
  const shown = { ...held, ...typed };
  const hasLink = !!lesson && hasOwnLink(lesson);

  async function send(): Promise<string> {
    let details = shown;
    let id = lessonId;
    if (lessonId === '') id = await makeOne(trimmed(shown));
    else
      await insist(async () => {
        const { lessons } = await loadCourse(chatId); // another teacher may have changed it
        const newest = lessons.find((one) => one.id === lessonId);
        details = { ...(newest ? detailsOf(newest) : held), ...typed };
        const link = hasLink && { source_url: details.source_url.trim() };
        await ask('PATCH /lessons/:id', { id: lessonId, body: { ...trimmed(details), ...link } });
      });
    // Saved changes aren't sent again, which would undo later ones by another teacher.
    setSaved({ before: latest.current, details });
    setTyped((now) => since(now, typed));
    return id;
  }

  async function saveOnce(): Promise<string | null> {
    const stays = visit() ?? hasLeft;
    if (shown.title.trim() === '') {
      toast(t('course.edit.enterALessonTitle'), 'err');
      return null;
    }
    if (hasLink && shown.source_url.trim() === '') {
      toast(t('course.links.invalidUrl'), 'err');
      return null;
    }
    setIsSaving(true);
    try {
      const id = await send();
      if (lessonId === '') onMade(id, stays);
      if (stays()) toast(t('course.edit.lessonSavedLid'));
      reload();
      return id;
    } catch (error) {
      if (stays()) toast(errText(error), 'err');
      else tellFailedCheck(error);
      return null;
    } finally {
      setIsSaving(false);
    }
  }

  /** Calls during a save share its result, so that only one lesson is created. */
  const save = () => {
    running.current ??= saveOnce().finally(() => {
      running.current = undefined;
    });
    return running.current;
  };
  return {
    shown,
    write: (part) => setTyped((old) => ({ ...old, ...part })),
    hasLink,
    isSaving,
    save,
  };
}
