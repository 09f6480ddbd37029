import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import type { InsightsRecord } from '@/lib/records';
import { Txt } from '../../kit';
import { Card } from './Card';
import { figuresOf } from './figures';

export const FigureCards = ({ insights }: { insights: InsightsRecord }) => (
  <View style={styles.cards}>
    {figuresOf(insights).map(({ icon, title, value, line }) => (
      <Card key={title} icon={icon} title={t(title)} style={styles.card}>
        <Txt w="bold" size={24}>
          {LRM + formatNumber(value)}
        </Txt>
        {line && (
          <Txt size={12.5} dim={2}>
            {line}
          </Txt>
        )}
      </Card>
    ))}
  </View>
);

const styles = StyleSheet.create({
  cards: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  card: { flexGrow: 1, flexBasis: '42%', gap: 2 },
});
