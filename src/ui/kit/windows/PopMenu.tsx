/*
 * Draws a list of actions as rows in a card and floats that card over the screen, near its top at
 * the end side. The `open` flag mounts or unmounts the whole window, so nothing in it outlives a
 * closing. A picked row is handed up from the rows through the card to the window, which closes
 * first and runs the row's action a moment later. Rows and card can also be used without the
 * window, and then their caller decides what a pick does.
 */
import {
  type DimensionValue,
  type LayoutChangeEvent,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { direction, isRTL, t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { usePrefs } from '@/lib/prefs';
import { Press } from '../buttons/Press';
import { walkedByArrows } from '../focus/arrow-keys';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { useInterfaceScale, useTheme } from '../look/theme';
import { POPOVER_ENTER, useFadeIn } from '../motion/motion';
import { besideText } from '../screen/columns';
import { Txt } from '../text/Txt';
import { closeThen } from './leaving-windows';
import { Outside, Overlay } from './Overlay';

export interface MenuItem {
  title: string;
  icon: IconName;
  onPress: () => unknown;
  danger?: boolean;
  /** A line above the row. */
  divider?: boolean;
  /** A short text at the end, such as the state of what the row switches. */
  right?: string;
}

/** Places something on a side of the screen, whatever the layout's direction. */
export const visualSide = (side: 'right' | 'left', value: DimensionValue) =>
  (side === 'right') === isRTL ? { start: value } : { end: value };

export interface MenuRowsProps {
  items: readonly MenuItem[];
  onPick: (item: MenuItem) => void;
  onRowLayout?: (index: number, top: number, height: number) => void;
}

/**
 * Only reports which row was picked: running the item's `onPress` is left to `onPick`, so that a
 * window can close before the action starts.
 */
export function MenuRows({ items, onPick, onRowLayout }: MenuRowsProps) {
  const theme = useTheme();
  return items.map((item, index) => {
    const { title, icon, danger, divider, right } = item;
    // The measured view includes the divider, so the reported height of a row with a line above it
    // contains that line. The position is relative to the rows' parent.
    const report = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      onRowLayout?.(index, layout.y, layout.height);
    // The index keeps two rows with the same title apart. A row whose title changes gets a new key
    // and so mounts afresh.
    return (
      <View key={`${index} ${title}`} onLayout={onRowLayout && report}>
        {divider && index > 0 ? (
          <View style={[styles.divider, { backgroundColor: theme.line }]} />
        ) : null}
        <Press
          accessibilityRole="menuitem"
          accessibilityLabel={commaList([title, right])}
          onPress={() => onPick(item)}
          style={styles.row}
        >
          <Icon name={icon} color={danger ? theme.danger : theme.ink2} />
          <Txt size={16} color={danger ? theme.danger : theme.ink} style={styles.title}>
            {title}
          </Txt>
          {right ? (
            <Txt size={13} dim={3} style={styles.right}>
              {right}
            </Txt>
          ) : null}
        </Press>
      </View>
    );
  });
}

/** The space between a menu and the window's side. */
const SIDE = 8;

interface MenuCardProps extends Pick<MenuRowsProps, 'items' | 'onPick'> {
  /**
   * Rows beyond this height scroll. If it is left out, the card sets no limit.
   */
  maxHeight?: number;
  /** The width at the normal text size. Large text makes it wider, as far as the window allows. */
  width?: number;
}

export function MenuCard({ items, onPick, maxHeight, width: usual = 232 }: MenuCardProps) {
  const theme = useTheme();
  // Text below the normal size doesn't narrow the card, since the factor is at least 1.
  const scale = Math.max(1, useInterfaceScale());
  // At scale 1.5 the usual 232 becomes 348. A window 360 wide leaves 360 - 2 * 8 = 344, so the
  // card gets 344 and keeps its space on both sides.
  const width = Math.min(usual * scale, useWindowDimensions().width - 2 * SIDE);
  // The inner view clips the rows to the rounded corners, while the shadow is on the outer one,
  // outside that clipping.
  return (
    <View style={[styles.shadow, { width, backgroundColor: theme.surface }]}>
      <View
        accessibilityRole="menu"
        style={[styles.card, theme.dark && { ...styles.edge, borderColor: theme.line }]}
      >
        <ScrollView bounces={false} showsVerticalScrollIndicator={false} style={{ maxHeight }}>
          <MenuRows items={items} onPick={onPick} />
        </ScrollView>
      </View>
    </View>
  );
}

export interface PopMenuProps {
  open: boolean;
  /**
   * Must set `open` to false, because the menu doesn't close itself. It is called for a tap
   * outside, the back button and Escape, and also before a picked action.
   */
  onClose: () => void;
  items: readonly MenuItem[];
  /** The distance from the top of the screen. */
  top?: number;
  /** The menu's button is at the end of the text column, not at the window's edge. */
  isInColumn?: boolean;
}

/** The menu behind the "more" button of a header. */
export function PopMenu({ open, ...rest }: PopMenuProps) {
  // Unmounting lets the fade-in start anew at each opening. The menu has no exit animation: it is
  // gone as soon as `open` is false.
  return open ? <OpenMenu {...rest} /> : null;
}

function OpenMenu({ onClose, items, top: givenTop, isInColumn }: Omit<PopMenuProps, 'open'>) {
  const insets = useSafeAreaInsets();
  const { width, height } = useWindowDimensions();
  const fading = useFadeIn(
    POPOVER_ENTER,
    usePrefs((prefs) => prefs.reduceMotion),
  );
  // A given top of 0 counts, as only a missing one falls back. With an inset of 47 the fallback is
  // 97.
  const top = givenTop ?? insets.top + 50;
  const end = SIDE + (isInColumn ? besideText(width) : 0);
  // `Outside` comes before the card, so the card lies over it and takes the taps on its rows. The
  // card's height ends 24 above the bottom inset: in a window 800 high, with a top of 97 and an
  // inset of 34, it is at most 645.
  return (
    <Overlay label={t('common.moreOptions')} onRequestClose={onClose}>
      <Outside onPress={onClose} />
      <Animated.View
        accessibilityViewIsModal
        onAccessibilityEscape={onClose}
        {...walkedByArrows}
        style={[styles.place, { top, end }, fading]}
      >
        <MenuCard
          items={items}
          onPick={(item) => closeThen(onClose, item.onPress)}
          maxHeight={height - top - insets.bottom - 24}
        />
      </Animated.View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute' },
  shadow: { borderRadius: 14, boxShadow: '0 6px 14px rgba(0, 0, 0, 0.22)' },
  card: { borderRadius: 14, overflow: 'hidden' },
  edge: { borderWidth: StyleSheet.hairlineWidth },
  divider: { height: StyleSheet.hairlineWidth, marginHorizontal: 12 },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  title: { flex: 1, minWidth: 0, writingDirection: direction }, // also if a foreign name is first
  right: { maxWidth: '35%' },
});
