import { t } from '@/i18n';
import type { LessonLinkRecord } from '@/lib/records';

/** A lesson as the server takes it. */
export interface LinkedLesson {
  source_url: string;
  title: string;
  about: string;
  section: string;
}

export interface LinkLessonRow {
  /** The line in the pasted text, counted from 1. */
  line: number;
  lesson: LinkedLesson;
  /** The fault of this line. */
  error?: string;
  /** The site that the server has recognised. */
  platform?: string;
}

export const LONGEST_TITLE = 120;
export const LONGEST_ABOUT = 3000;

function faultIn({ source_url: link, title, about }: LinkedLesson): string | undefined {
  if (title === '') return t('course.edit.enterALessonTitle');
  if (title.length > LONGEST_TITLE || about.length > LONGEST_ABOUT)
    return t('course.links.rowTooLong');
  return link === '' ? t('course.links.invalidUrl') : undefined;
}

export function linkRow(line: number, typed: LinkedLesson): LinkLessonRow {
  const lesson = {
    source_url: typed.source_url.trim(),
    title: typed.title.trim(),
    about: typed.about.trim(),
    section: typed.section.trim(),
  };
  return { line, lesson, error: faultIn(lesson) };
}

/** Reads one lesson a line: the link, a space, the title, and after a "|" the description. */
export const linkRows = (text: string, section: string): LinkLessonRow[] =>
  text.split(/\r?\n/).flatMap((line, index) => {
    const written = line.trim();
    if (written === '') return [];
    const [, link = '', rest = ''] = /^(\S+)\s+(.+)$/.exec(written) ?? [];
    const bar = rest.indexOf('|');
    const [title, about] = bar < 0 ? [rest, ''] : [rest.slice(0, bar), rest.slice(bar + 1)];
    return [linkRow(index + 1, { source_url: link, title, about, section })];
  });

function platformOf(link: Exclude<LessonLinkRecord, { error: unknown }>): string {
  if (link.source === 'youtube') return t('course.links.youtube');
  if (link.source === 'vimeo') return t('course.links.vimeo');
  return t(link.content_type === 'hls' ? 'course.links.hls' : 'course.links.mp4');
}

/** Adds the server's answers to the rows. Only rows without a fault were sent, in this order. */
export function withAnswers(
  rows: readonly LinkLessonRow[],
  answers: readonly (LessonLinkRecord | null)[],
): LinkLessonRow[] {
  let next = 0;
  return rows.map((row) => {
    if (row.error !== undefined) return row;
    const answer = answers[next];
    next += 1;
    return !answer || 'error' in answer
      ? { ...row, error: t('course.links.invalidUrl') }
      : { ...row, platform: platformOf(answer) };
  });
}
