import { useRef, useState } from 'react';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { useVisit, type Visit } from '../../kit';
import { hasOwnLink } from '../manage/lesson-state';
import { useCreation } from '../manage/use-creation';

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
  course: CourseRecord | null;
  /** `stays` tells whether the user is still there. */
  onMade: (id: string, stays: Visit) => void;
  reload: () => void;
}

export interface DetailsForm {
  /** What has been typed, and otherwise what the lesson has. */
  shown: Details;
  write: (part: Partial<Details>) => void;
  /** It is played from a link, which can be changed. */
  hasLink: boolean;
  isSaving: boolean;
  /** Gives the lesson's id; null when it wasn't saved, of which the user has been told. */
  save: () => Promise<string | null>;
}

const hasLeft: Visit = () => false;

export function useDetails(options: DetailsOptions): DetailsForm {
  const { chatId, lessonId, lesson, course, onMade, reload } = options;
  const visit = useVisit();
  const create = useCreation(chatId, course);
  const [typed, setTyped] = useState<Partial<Details>>({});
  const [isSaving, setIsSaving] = useState(false);
  const running = useRef<Promise<string | null>>(undefined);
  const { title = '', section = '', about = '', source_url = '' } = lesson ?? {};
  const shown = { title, section, about, source_url, ...typed };
  const hasLink = !!lesson && hasOwnLink(lesson);

  async function send(): Promise<string> {
    const given = {
      title: shown.title.trim(),
      section: shown.section.trim(),
      about: shown.about.trim(),
    };
    if (lessonId !== '') {
      const link = hasLink && { source_url: shown.source_url.trim() };
      await ask('PATCH /lessons/:id', { id: lessonId, body: { ...given, ...link } });
      return lessonId;
    }
    const [id] = await create([given], async () => {
      const answer = await ask('POST /chats/:id/lessons', { id: chatId, body: given });
      return [answer.lesson.id];
    });
    return id!;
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
      return null;
    } finally {
      setIsSaving(false);
    }
  }

  /** Whoever asks while it is being saved gets what comes of that: one new lesson, whatever is pressed. */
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
