import { StyleSheet, View } from 'react-native';
import { formatNumber, t, type TextKey } from '@/i18n';
import { clock, dayLabel } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { ask } from '@/lib/ask';
import type { AccessLogRecord } from '@/lib/records';
import { Facts, Pill, Txt, useLoad } from '../../kit';
import { ConsoleCard } from '../ConsoleCard';
import { ConsoleList } from '../ConsoleList';

/** A log of how the staff used their right to read all communities. */
export function AccessLog() {
  const list = useLoad(
    'log',
    async () => {
      const answer = await ask('GET /admin/access-log');
      return answer.log;
    },
    { untilDenied: true },
  );
  return (
    <ConsoleList
      list={list}
      keyOf={({ id }) => id}
      none={{ icon: 'history', title: t('admin.noAdminActivityLoggedSearch') }}
    >
      {(entry) => <Entry entry={entry} />}
    </ConsoleList>
  );
}

const ACTIONS = new Map<string, TextKey>([
  ['search', 'admin.searchSearch'],
  ['open', 'admin.communityOpenedSearch'],
  ['delete', 'admin.messageDeletedSearch'],
]);

function Entry({ entry }: { entry: AccessLogRecord }) {
  const { action, q, hits, chat_title, at, admin_name: name } = entry;
  const label = ACTIONS.get(action);
  const isSearch = action === 'search';
  const found =
    isSearch && typeof hits === 'number'
      ? t('admin.resultsSearch', { hits: formatNumber(hits) })
      : '';
  return (
    <ConsoleCard>
      <View style={styles.head}>
        <Pill text={label ? t(label) : action} />
        <Txt numberOfLines={1} style={styles.subject}>
          {isSearch && q ? `«${q}»` : chat_title}
        </Txt>
      </View>
      <Facts size={12.5} dim={3} of={[dayLabel(at), clock(at)]} />
      {name ? (
        <Txt size={14} dim={2}>
          {localizeDisplayName(name) + found}
        </Txt>
      ) : null}
    </ConsoleCard>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  subject: { flex: 1, minWidth: 0 },
});
