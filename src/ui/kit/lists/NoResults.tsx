import { t } from '@/i18n';
import { Empty } from './Empty';

/** Shown when a search or a filter leaves nothing of a list. */
export const NoResults = () => <Empty icon="search" title={t('chats.noResultsChats')} />;
