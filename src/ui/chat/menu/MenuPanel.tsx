/*
 * Draws the card of a message menu, which holds either rows of actions or other content such as
 * labelled grids of reactions. The scroller reports its content height, visible height and offset,
 * and these decide whether the fade with the arrow appears at the bottom. The content height also
 * goes to the parent and, for actions, helps to choose the height of the visible part together
 * with the measured rows.
 */
import { type ReactNode, useId, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { Icon, type MenuItem, MenuRows, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { type Bounds, messageActionPreviewHeight } from './placement';
import { ReactionButton } from './ReactionButtons';

interface MenuPanelProps {
  width: number;
  maxHeight: number;
  /**
   * Receives the height of the whole content, including what is scrolled out of view.
   */
  onContentHeight: (height: number) => void;
  /** The rows of actions; without them the panel holds its children. */
  actions?: { items: readonly MenuItem[]; onPick: (item: MenuItem) => void };
  children?: ReactNode;
}

/** The card below the reactions. It scrolls, and shows whether there is more below. */
export function MenuPanel({
  width,
  maxHeight,
  onContentHeight,
  actions,
  children,
}: MenuPanelProps) {
  const theme = useTheme();
  const [rows, setRows] = useState<readonly (Bounds | undefined)[]>([]);
  const [contentHeight, setContentHeight] = useState(0);
  const { hasMore, measured } = useMoreBelow();

  // Two units of tolerance: at a `maxHeight` of 300, content of 302 is not cut and 303 is. Only
  // action rows report their bounds, so other content simply gets `maxHeight`.
  const isCut = actions !== undefined && contentHeight > maxHeight + 2;
  const shown = isCut ? messageActionPreviewHeight(maxHeight, rows) : maxHeight;
  // Rows report their layout one by one, so each update builds on the latest array instead of the
  // rendered one. Rows not measured yet are undefined in the copy.
  const placeRow = (index: number, top: number, height: number) =>
    setRows((before) => Object.assign([...before], { [index]: { top, height } }));

  // Not a border: its width would be missing for the reactions, which fill their rows.
  const edge = theme.dark ? `, 0 0 0 1px ${theme.line}` : '';
  return (
    <View
      style={[styles.card, { width, backgroundColor: theme.surface, boxShadow: SHADOW + edge }]}
    >
      <View accessibilityRole={actions && 'menu'} style={styles.clipped}>
        <ScrollView
          bounces={false}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          scrollEventThrottle={64}
          style={{ maxHeight: shown }}
          contentContainerStyle={!actions && styles.grids}
          onLayout={({ nativeEvent }) => measured({ visible: nativeEvent.layout.height })}
          onContentSizeChange={(_, height) => {
            measured({ content: height });
            setContentHeight(height);
            onContentHeight(height);
          }}
          onScroll={({ nativeEvent }) => measured({ offset: nativeEvent.contentOffset.y })}
        >
          {actions ? <MenuRows {...actions} onRowLayout={placeRow} /> : children}
        </ScrollView>
        {hasMore && <MoreBelow />}
      </View>
    </View>
  );
}

/** Whether a scroller has more content below its visible part. */
function useMoreBelow() {
  // Layout, content size and scrolling report separately, so the latest value of each is kept
  // here. A ref is enough, as only a change of `hasMore` has to render.
  const measures = useRef({ content: 0, visible: 0, offset: 0 });
  const [hasMore, setHasMore] = useState(false);
  const measured = (news: Partial<typeof measures.current>) => {
    measures.current = { ...measures.current, ...news };
    const { content, visible, offset } = measures.current;
    // Says nothing is below until the visible height is known. With content of 400 and 300
    // visible, the hint shows at an offset of 97 and is gone at 98.
    setHasMore(visible > 0 && offset + visible < content - 2);
  };
  return { hasMore, measured };
}

/**
 * Lies over the last visible row, so it takes no touches and is hidden from screen readers.
 */
function MoreBelow() {
  const { surface, ink2 } = useTheme();
  const id = useId(); // all SVGs of a page share their ids
  return (
    <View aria-hidden style={styles.more}>
      <Svg width="100%" height="100%" style={StyleSheet.absoluteFill}>
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={surface} stopOpacity={0} />
            <Stop offset="1" stopColor={surface} stopOpacity={0.95} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id})`} />
      </Svg>
      {/* The `View` is positioned, so in the page its icon is drawn above the SVG. */}
      <View>
        <Icon name="down" size={16} color={ink2} />
      </View>
    </View>
  );
}

export const Label = ({ text }: { text: string }) => (
  <Txt size={12.5} dim={3} accessibilityRole="header" style={styles.label}>
    {text}
  </Txt>
);

interface GridProps {
  keys: readonly string[];
  mine?: string;
  onPick: (key: string) => void;
}

/**
 * The reactions serve as React keys too, so `keys` must hold no duplicates. Cells are 40 wide and
 * the panel pads 8 on each side: a panel of 296 leaves 280, exactly seven cells per row, and any
 * narrower panel would fit only six.
 */
export const Grid = ({ keys, mine, onPick }: GridProps) => (
  <View style={styles.grid}>
    {keys.map((key) => (
      <ReactionButton
        key={key}
        reaction={key}
        selected={key === mine}
        glyph={23}
        onPress={() => onPick(key)}
        style={styles.cell}
      />
    ))}
  </View>
);

/**
 * The card appends the outline of the dark theme to this string as a second shadow, which is why
 * that part begins with a comma.
 */
const SHADOW = '0 6px 14px rgba(0, 0, 0, 0.22)';

const styles = StyleSheet.create({
  card: { borderRadius: 14 },
  clipped: { borderRadius: 14, overflow: 'hidden' },
  grids: { paddingTop: 8, paddingHorizontal: 8, paddingBottom: 16 },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { width: 40, height: 40, borderRadius: 12 },
  label: { paddingHorizontal: 6, paddingTop: 4, paddingBottom: 2 },
  more: {
    position: 'absolute',
    start: 0,
    end: 0,
    bottom: 0,
    height: 28,
    paddingBottom: 2,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'none',
  },
});
