/*
 * Chooses which lists of an explore answer are shown, and supplies the counts, card colours and
 * course texts that go with them. The lists left out become empty arrays rather than missing ones,
 * so `countOf` can add up lengths.
 */
import { formatNumber, t } from '@/i18n';
import { visibleExploreChats } from '@/i18n/community';
import type { ExploreResultRecord, ListedChatRecord } from '@/lib/records';

type Found = ExploreResultRecord;

/** The parts of an answer to show. Browsing and searching show different ones. */
export function foundIn(answer: Found, isSearch: boolean): Found {
  const { brands, featured, chats, academies, users } = answer;
  return {
    brands,
    featured: isSearch ? [] : featured.filter(({ visibility }) => visibility !== 'private'),
    chats: visibleExploreChats(chats, brands, isSearch),
    academies: isSearch ? academies : [],
    users: isSearch ? users : [],
  };
}

export const countOf = (found: Found): number =>
  Object.values(found).reduce((count, list: unknown[]) => count + list.length, 0);

const CARD_COLOURS: Readonly<Record<string, string>> = {
  c_founders: '#3A8EDB',
  c_creators: '#B5543C',
  c_trading: '#3B6FB6',
};

export const cardColour = ({ id }: Pick<ListedChatRecord, 'id'>, accent: string): string =>
  CARD_COLOURS[id] ?? accent;

/**
 * An unknown number gives an empty text, while 0 gets the general text. 1 and 2 have texts of
 * their own.
 */
export function courseCount(courses?: number): string {
  if (courses === undefined) return '';
  if (courses === 1) return t('explore.1CourseExplore');
  if (courses === 2) return t('explore.2CoursesExplore');
  return t('explore.coursesExplore', { courses: formatNumber(courses) });
}
