/*
 * Draws the tab strip of the inbox, with a label and, once known, a count for each list. It keeps
 * no state: the selection and the counts come from the parent, and a press only reports the tab.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { columns, Pill, Press, Txt, walkedByArrows } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { ReviewList } from '../look-up-review';
import type { InboxState } from './inbox';
import { tabLabel, tabs } from './lists';

interface InboxTabsProps {
  selected: ReviewList;
  /**
   * A tab's count can be known before it is opened, as a reload of one list also asks for the
   * count of the other.
   */
  counts: InboxState['counts'];
  onSelect: (tab: ReviewList) => void;
}

export function InboxTabs({ selected, counts, onSelect }: InboxTabsProps) {
  const theme = useTheme();
  // Colours the selected label and the count pills. The underline uses the accent in both themes.
  const chosen = theme.dark ? theme.accent : theme.mineLink;
  return (
    <View style={[styles.strip, { backgroundColor: theme.surface, borderBottomColor: theme.line }]}>
      <View {...walkedByArrows} accessibilityRole="tablist" style={[columns.text, styles.tabs]}>
        {tabs.map((tab) => {
          const isSelected = tab === selected;
          const label = tabLabel(tab);
          // Null means not known yet and hides the pill, whereas a count of 0 is shown as a
          // number. The spoken label follows the same rule.
          const count = counts[tab] === undefined ? null : formatNumber(counts[tab]);
          return (
            <Press
              key={tab}
              haptic={false}
              accessibilityRole="tab"
              accessibilityState={{ selected: isSelected }}
              accessibilityLabel={
                count === null ? label : t('privateRequests.tabCount', { tab: label, count })
              }
              onPress={() => onSelect(tab)}
              style={[styles.tab, { borderBottomColor: isSelected ? theme.accent : 'transparent' }]}
            >
              <Txt
                w={isSelected ? 'bold' : 'regular'}
                color={isSelected ? chosen : theme.ink2}
                style={styles.label}
              >
                {label}
              </Txt>
              {count !== null && <Pill text={count} color={chosen} />}
            </Press>
          );
        })}
      </View>
    </View>
  );
}

/**
 * Each tab has the 2 wide bottom border, transparent unless selected, so that selecting one
 * doesn't move its label. The `paddingTop` of 2 balances it and keeps the label in the middle.
 */
const styles = StyleSheet.create({
  strip: { borderBottomWidth: StyleSheet.hairlineWidth },
  tabs: { flexDirection: 'row' },
  tab: {
    flex: 1,
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 8,
    paddingTop: 2,
    borderBottomWidth: 2,
  },
  label: { flexShrink: 1 },
});
