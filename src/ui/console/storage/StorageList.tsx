import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { useFeature, useFeaturesKnown } from '@/lib/features';
import type { StorageGroupRecord, StorageListAnswer, StorageMode } from '@/lib/records';
import {
  Button,
  ChipChoice,
  columns,
  Empty,
  type Loaded,
  SafeScrollView,
  ScreenAwaited,
  Txt,
} from '../../kit';
import { useInterfaceScale } from '../../kit/look/theme';
import { GroupRow, TableHead } from './GroupRow';
import type { StorageQuery } from './Storage';
import { METRICS, modeText, type SortKey } from './texts';

/** From this width on, at the usual text size, the groups are shown as a table. */
const TABLE = 750;

interface StorageListProps {
  loaded: Loaded<StorageListAnswer>;
  retry: () => void;
  mode: StorageMode;
  query: StorageQuery;
  onQuery: (query: StorageQuery) => void;
  onOpen: (group: StorageGroupRecord) => void;
}

export function StorageList({ loaded, retry, mode, query, onQuery, onOpen }: StorageListProps) {
  const { width } = useWindowDimensions();
  const isTable = Math.min(width, columns.table.maxWidth) / useInterfaceScale() >= TABLE;
  const mayDelete = useFeature('storage_v2_ops');
  const isModeKnown = useFeaturesKnown() && loaded.kind === 'ready';
  const { sort, direction, page } = query;
  const isFalling = direction === 'desc';
  const answer = loaded.kind === 'ready' ? loaded.value : null;
  return (
    <SafeScrollView contentContainerStyle={[columns.table, styles.content]}>
      <Txt dim={2} aria-hidden={!isModeKnown} style={!isModeKnown && styles.awaited}>
        {modeText(mode === 'on' && !mayDelete ? 'off' : mode)}
      </Txt>
      <Txt w="bold" aria-hidden>
        {t('storage.sort')}
      </Txt>
      <ChipChoice<SortKey>
        label={t('storage.sort')}
        options={[
          ['title', t('storage.group')],
          ...METRICS.map(({ key, label }) => [key, t(label)] as const),
        ]}
        value={sort}
        onChange={(key) => onQuery({ ...query, sort: key, page: 1 })}
      />
      <Button
        small
        kind="secondary"
        title={t(isFalling ? 'storage.descending' : 'storage.ascending')}
        onPress={() => onQuery({ ...query, direction: isFalling ? 'asc' : 'desc', page: 1 })}
        style={styles.direction}
      />
      {!answer ? (
        <ScreenAwaited loaded={loaded} retry={retry} />
      ) : (
        <>
          {answer.groups.length === 0 ? (
            <Empty icon="folder" title={t('storage.empty')} />
          ) : (
            <View>
              {isTable && <TableHead />}
              {answer.groups.map((group) => (
                <GroupRow
                  key={group.chat_id}
                  group={group}
                  isTable={isTable}
                  onPress={() => onOpen(group)}
                />
              ))}
            </View>
          )}
          <View style={styles.pager}>
            <Button
              small
              kind="secondary"
              title={t('storage.previous')}
              disabled={page <= 1}
              onPress={() => onQuery({ ...query, page: page - 1 })}
            />
            <Txt>{t('storage.page', { page: formatNumber(answer.page ?? page) })}</Txt>
            <Button
              small
              kind="secondary"
              title={t('storage.next')}
              disabled={!answer.has_more}
              onPress={() => onQuery({ ...query, page: page + 1 })}
            />
          </View>
        </>
      )}
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({
  content: { gap: 12, padding: 16 },
  /** Keeps its space while the next list loads, so that the buttons below don't move. */
  awaited: { opacity: 0 },
  direction: { alignSelf: 'flex-start' },
  pager: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
  },
});
