import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useUpdate } from '@/lib/shell/app-update';
import { selectUnreadChats, useCalmStore } from '@/lib/store';
import { columns, Glass, usePageTitle, walkedByArrows } from '../kit';
import { useInterfaceScale, useTheme } from '../kit/look/theme';
import { TabIndicator } from './TabIndicator';
import { TabItem } from './TabItem';
import { PILL_MARGIN, tabs, tabSizes } from './tabs';
import { UpdateBanner } from './UpdateBanner';

interface TabBarProps {
  state: { routes: readonly { name: string }[]; index: number };
  /** Called with the bar's height while it floats over a screen. */
  onFloatingHeight: (height: number) => void;
}

/** A glass pill that floats over the chat list and lies below the other screens. */
export function TabBar({ state, onFloatingHeight }: TabBarProps) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const window = useWindowDimensions();
  const scale = useInterfaceScale();
  const [pillWidth, setPillWidth] = useState(0);
  const [height, setHeight] = useState(0);
  const [shrink, titleMeasured] = useShrink();
  const unread = useCalmStore(selectUnreadChats);
  const offersUpdate = useUpdate(({ version }) => version !== null);

  const current = state.routes[state.index]?.name;
  const focused = tabs.findIndex(({ name }) => name === current);
  const floats = current === 'chats';
  usePageTitle(tabs[focused]?.title);
  const { firstWeight, highlight } = tabSizes({
    windowWidth: window.width,
    scale,
    pillWidth,
    border: StyleSheet.hairlineWidth,
    focused,
  });

  useEffect(() => {
    if (floats && height > 0) onFloatingHeight(height);
  }, [floats, height, onFloatingHeight]);

  return (
    <View
      role="navigation"
      onLayout={(event) => setHeight(event.nativeEvent.layout.height)}
      style={floats ? styles.floating : { backgroundColor: theme.surface }}
    >
      <View style={[styles.place, { paddingBottom: offersUpdate ? 0 : bottom }]}>
        <View
          onLayout={(event) => setPillWidth(event.nativeEvent.layout.width)}
          style={[columns.panel, styles.pill]}
        >
          <Glass radius={RADIUS}>
            {highlight && <TabIndicator {...highlight} />}
            <View {...walkedByArrows} accessibilityRole="tablist" style={styles.row}>
              {tabs.map((tab, index) => (
                <TabItem
                  key={tab.name}
                  tab={tab}
                  focused={index === focused}
                  badge={index === 0 ? unread : 0}
                  tabWeight={index === 0 ? firstWeight : 1}
                  shrink={shrink}
                  onTitleMeasure={titleMeasured}
                />
              ))}
            </View>
          </Glass>
        </View>
      </View>
      <UpdateBanner />
    </View>
  );
}

/** The factor by which all titles shrink, so that the longest one fits. */
function useShrink() {
  const [needed, setNeeded] = useState<Readonly<Record<string, number>>>({});
  const measured = useCallback((tab: string, need: number) => {
    // Measuring again at another size gives slightly different results.
    setNeeded((old) => (Math.abs((old[tab] ?? 0) - need) < 0.02 ? old : { ...old, [tab]: need }));
  }, []);
  return [Math.max(SMALLEST, Math.min(1, ...Object.values(needed))), measured] as const;
}

const SMALLEST = 0.7;

const RADIUS = 32;

const styles = StyleSheet.create({
  floating: { position: 'absolute', start: 0, end: 0, bottom: 0, pointerEvents: 'box-none' },
  place: { paddingHorizontal: 12, pointerEvents: 'box-none' },
  pill: {
    marginTop: 3,
    marginBottom: 8,
    borderRadius: RADIUS,
    boxShadow: '0 4px 14px rgba(0, 0, 0, 0.12)',
  },
  row: { flexDirection: 'row', padding: PILL_MARGIN },
});
