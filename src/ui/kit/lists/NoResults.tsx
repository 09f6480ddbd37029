import { useEffect } from 'react';
import { t } from '@/i18n';
import { announce } from '@/platform/announce';
import { Empty } from './Empty';

/** In place of a list that a search or a filter has narrowed to nothing. */
export function NoResults() {
  const title = t('chats.noResultsChats');
  useEffect(() => announce(title), [title]);
  return <Empty icon="search" title={title} />;
}
