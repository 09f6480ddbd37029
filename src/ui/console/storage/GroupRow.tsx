import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, labelled } from '@/i18n/format';
import type { StorageGroupRecord } from '@/lib/records';
import { Press, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { METRICS, nameOf, retentionText } from './texts';

/** The headings of the table's columns. */
export const TableHead = () => (
  <View aria-hidden style={[styles.row, styles.table]}>
    <Txt w="bold" size={13} dim={2} style={styles.title}>
      {t('storage.group')}
    </Txt>
    {METRICS.map(({ key, label }) => (
      <Txt key={key} w="bold" size={13} dim={2} style={styles.cell}>
        {t(label)}
      </Txt>
    ))}
  </View>
);

interface GroupRowProps {
  group: StorageGroupRecord;
  /** Shows the figures in columns. */
  isTable: boolean;
  onPress: () => void;
}

export function GroupRow({ group, isTable, onPress }: GroupRowProps) {
  const theme = useTheme();
  const name = nameOf(group);
  const retention = retentionText(group.retention_days);
  return (
    <Press
      accessibilityLabel={commaList([
        name,
        retention,
        ...METRICS.map(({ label, read }) => labelled(t(label), read(group))),
      ])}
      onPress={onPress}
      style={[styles.row, isTable && styles.table, { backgroundColor: theme.surface }]}
    >
      <View style={isTable && styles.title}>
        <Txt w="bold">{name}</Txt>
        <Txt size={13} dim={3}>
          {retention}
        </Txt>
      </View>
      {isTable ? (
        METRICS.map(({ key, read }) => (
          <Txt key={key} size={14} style={styles.cell}>
            {read(group)}
          </Txt>
        ))
      ) : (
        <View style={styles.pairs}>
          {METRICS.map(({ key, label, read }) => (
            <View key={key} style={styles.pair}>
              <Txt size={12.5} dim={3}>
                {t(label)}
              </Txt>
              <Txt size={14}>{read(group)}</Txt>
            </View>
          ))}
        </View>
      )}
    </Press>
  );
}

const styles = StyleSheet.create({
  row: { borderRadius: radius.l, padding: 14, gap: 10, marginBottom: 10 },
  table: { flexDirection: 'row', alignItems: 'center', paddingVertical: 10, marginBottom: 6 },
  title: { flex: 2, minWidth: 0 },
  cell: { flex: 1, minWidth: 0 },
  pairs: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 8 },
  pair: { width: '50%', paddingEnd: 8 },
});
