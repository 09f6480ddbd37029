/*
 * Lays out the figures from `figuresOf` as wrapping cards, each with a title, a large number and
 * sometimes a line below.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import type { InsightsRecord } from '@/lib/records';
import { Txt } from '../../kit';
import { useInterfaceScale } from '../../kit/look/theme';
import { figureWidth } from '../../kit/text/figure-width';
import { Card, CARD_PADDING } from './Card';
import { figuresOf } from './figures';

export function FigureCards({ insights }: { insights: InsightsRecord }) {
  const scale = useInterfaceScale();
  return (
    <View style={styles.cards}>
      {figuresOf(insights).map(({ icon, title, value, line }) => {
        const shown = LRM + formatNumber(value);
        // The text is measured at its scaled size, and the padding of both sides, 28 in all, is
        // added. A long number thus widens its card or wraps it to the next row.
        const minWidth = figureWidth(shown, SIZE * scale) + 2 * CARD_PADDING;
        return (
          <Card key={title} icon={icon} title={t(title)} style={[styles.card, { minWidth }]}>
            <Txt w="bold" size={SIZE}>
              {shown}
            </Txt>
            {line && (
              <Txt size={12.5} dim={2}>
                {line}
              </Txt>
            )}
          </Card>
        );
      })}
    </View>
  );
}

/**
 * Used for drawing and for measuring. If the two differed, the least width would no longer suit
 * the number.
 */
const SIZE = 24;

/**
 * Two cards of 42% fit in a row and a third doesn't; growing then fills the rest.
 */
const styles = StyleSheet.create({
  cards: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  card: { flexGrow: 1, flexBasis: '42%', gap: 2 },
});
