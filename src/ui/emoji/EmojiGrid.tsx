/*
 * Shows the fixed emoji table as titled rows of eight and passes the tapped character to the
 * caller.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { leavesFocus, Press, Txt } from '../kit';
import { CellRows, cellRows, usePanelWidth } from './CellRows';
import { EMOJI_TABLE } from './emoji-table';

const COLUMNS = 8;

/**
 * Built once when the module loads, so each render hands over the same array. The titles are
 * translated at that moment.
 */
const rows = EMOJI_TABLE.flatMap(({ title, emoji }) => cellRows(t(title), emoji, COLUMNS));

/** The plain emoji. */
export const EmojiGrid = memo(function EmojiGrid({ onPick }: { onPick: (emoji: string) => void }) {
  // Rounded down so that eight cells fit: a width of 390 gives 48, and 8 * 48 = 384.
  const side = Math.floor(usePanelWidth() / COLUMNS);
  const cell = [styles.cell, { width: side, height: side }];
  return (
    <CellRows
      rows={rows}
      draw={(emoji) => (
        <Press
          key={emoji}
          accessibilityLabel={emoji}
          haptic={false}
          onPress={() => onPick(emoji)}
          style={cell}
          {...leavesFocus}
        >
          <Txt size={26} center style={styles.emoji}>
            {emoji}
          </Txt>
        </Press>
      )}
    />
  );
});

const styles = StyleSheet.create({
  cell: { alignItems: 'center', justifyContent: 'center' },
  emoji: { lineHeight: 34, paddingHorizontal: 0 },
});
