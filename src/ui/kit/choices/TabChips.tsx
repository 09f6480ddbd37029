/*
 * Draws a strip of tabs and marks the selected one with a tinted highlight behind its label. The
 * selection belongs to the caller: a press goes from the tab through `choose` to `onSelect`, and
 * the highlight moves once the new key comes back as `selected`. The strip itself remembers only
 * whether a choice was made, which decides if a highlight fades in or is simply there.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { formatNumber } from '@/i18n';
import { commaList } from '@/i18n/format';
import { Press } from '../buttons/Press';
import { takeLostFocus } from '../focus/use-focus-place';
import { useTheme } from '../look/theme';
import { TAB_INDICATOR, useFadeIn, useReducedMotion } from '../motion/motion';
import { Txt } from '../text/Txt';
import { UnreadBadge } from '../UnreadBadge';
import { ChipStrip } from './ChipStrip';

interface TabChip {
  key: string;
  label: string;
  unread?: number;
  /** Set for the interface's own words, which are never cut. Long names are. */
  isWhole?: boolean;
}

interface TabChipsProps {
  chips: readonly TabChip[];
  /**
   * A key that matches no chip leaves all tabs without a highlight.
   */
  selected: string;
  onSelect: (key: string) => void;
  /** These chips replace others, in which the user has already chosen a tab. */
  hasMoved?: boolean;
}

/** In the page, limits the mouse's hover tint to the height of the highlight. */
const LOW_TINT = { dataSet: { tint: 'low' } } as object;

/** Tabs in one row that scrolls sideways, on a surface. */
export function TabChips({ chips, selected, onSelect, hasMoved = false }: TabChipsProps) {
  const theme = useTheme();
  // `hasMoved` counts only at the first render; changing it later doesn't alter this state. While
  // false, the first highlight appears without a fade. The first choice makes it true, and nothing
  // resets it.
  const [hasChosen, setHasChosen] = useState(hasMoved);
  const choose = (key: string) => {
    // Set along with the selection, so that the highlight which mounts on the new tab already
    // finds `isMoving` true and fades in.
    setHasChosen(true);
    onSelect(key);
  };
  return (
    <ChipStrip
      accessibilityRole="tablist"
      fadeColor={theme.surface}
      contentContainerStyle={styles.chips}
    >
      {chips.map(({ key, label, unread = 0, isWhole = false }) => (
        <Tab
          key={key}
          id={key}
          label={label}
          unread={unread}
          isWhole={isWhole}
          isSelected={key === selected}
          isMoving={hasChosen}
          takesFocus={hasMoved && key === selected}
          onSelect={choose}
        />
      ))}
    </ChipStrip>
  );
}

interface TabProps {
  id: string;
  label: string;
  unread: number;
  /**
   * False limits the label to 200 points, beyond which its single line is cut.
   */
  isWhole: boolean;
  isSelected: boolean;
  /** The selection has moved since the chips appeared. */
  isMoving: boolean;
  /** It replaces the pressed tab, and takes over its focus. */
  takesFocus: boolean;
  onSelect: (key: string) => void;
}

const Tab = memo(function Tab(props: TabProps) {
  const { id, label, unread, isWhole, isSelected, isMoving, takesFocus, onSelect } = props;
  const theme = useTheme();
  const place = useRef<View>(null);
  // Runs after mounting, when `place` holds the view. With `hasMoved`, it runs again for a tab
  // that becomes selected later, since `takesFocus` then turns true for it.
  useEffect(() => {
    if (takesFocus) takeLostFocus(place.current);
  }, [takesFocus]);
  const isStill = useReducedMotion(false);
  const chosen = theme.dark ? theme.accent : theme.mineLink; // accent on its own tint is too pale
  return (
    <Press
      {...LOW_TINT}
      ref={place}
      haptic={false}
      accessibilityRole="tab"
      accessibilityState={{ selected: isSelected }}
      accessibilityLabel={unread > 0 ? commaList([label, formatNumber(unread)]) : label}
      onPress={() => {
        // Pressing the selected tab changes nothing, so it doesn't count as a choice either.
        if (!isSelected) onSelect(id);
      }}
      style={styles.chip}
    >
      <View style={styles.face}>
        {isSelected && <Highlight isStill={isStill || !isMoving} />}
        <Txt
          w={isSelected ? 'bold' : 'regular'}
          color={isSelected ? chosen : theme.ink2}
          numberOfLines={1}
          style={!isWhole && styles.label}
        >
          {label}
        </Txt>
        {unread > 0 && <UnreadBadge compact quiet={!isSelected} value={unread} />}
      </View>
    </Press>
  );
});

/**
 * Mounted only while its tab is selected, so each move of the selection mounts a new one and
 * starts its fade afresh. It stands before the label in the face, which puts it underneath.
 */
function Highlight({ isStill }: { isStill: boolean }) {
  const { accentSoft } = useTheme();
  const fading = useFadeIn(TAB_INDICATOR, isStill);
  return (
    <Animated.View
      style={[StyleSheet.absoluteFill, styles.pill, { backgroundColor: accentSoft }, fading]}
    />
  );
}

/**
 * A chip is taller to press than it looks: the face with the highlight is 34 points high, and the
 * padding makes it 5 + 34 + 5 = 44. The radii 22 and 17 are half of these heights, for round ends.
 */
const styles = StyleSheet.create({
  chips: { gap: 2, paddingHorizontal: 8, paddingVertical: 0 },
  chip: {
    minHeight: 44,
    minWidth: 44,
    justifyContent: 'center',
    paddingVertical: 5,
    borderRadius: 22,
  },
  face: {
    minHeight: 34,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 12,
  },
  pill: { borderRadius: 17 },
  label: { maxWidth: 200 },
});
