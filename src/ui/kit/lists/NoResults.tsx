import { t } from '@/i18n';
import { Empty } from './Empty';

/** In place of a list that a search or a filter has narrowed to nothing. */
export const NoResults = () => <Empty icon="search" title={t('chats.noResultsChats')} />;
