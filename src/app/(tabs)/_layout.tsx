import { type BottomTabBarProps, Tabs } from 'expo-router/js-tabs';
import { useCallback, useEffect, useState } from 'react';
import { Easing, Platform } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { router } from '@/lib/navigation';
import { isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { FloatingChatBarHeight, SEGMENT, useReducedMotion } from '@/ui/kit';
import { TabBar } from '@/ui/tabs/TabBar';
import { tabs } from '@/ui/tabs/tabs';

export { ScreenFailure as ErrorBoundary } from '@/ui/common/ScreenFailure';

/** The bar's height before it is measured. */
const USUAL_HEIGHT = 75;

const FADE = {
  animation: 'timing',
  config: { duration: SEGMENT.duration, easing: Easing.out(Easing.cubic) },
} as const;

/**
 * A browser's history entry stores the screens as they were at its creation, and the first entry is
 * older than the tabs. Going back to it would mount new tabs, with empty fields and lists at the
 * top. Any change of the route's params renews the entry.
 */
function useWholeFirstEntry(hasTabs: boolean): void {
  useEffect(() => {
    if (hasTabs && Platform.OS === 'web') router.setParams({});
  }, [hasTabs]);
}

export default function TabsLayout() {
  const { bottom } = useSafeAreaInsets();
  const isSignedIn = useStore(isSettled);
  useWholeFirstEntry(isSignedIn);
  const isReduced = useReducedMotion();
  const [height, setHeight] = useState<number>();
  const drawBar = useCallback(
    ({ state }: BottomTabBarProps) => <TabBar state={state} onFloatingHeight={setHeight} />,
    [],
  );
  // The tabs also lie below every screen that a link opens, even the sign-in.
  if (!isSignedIn) return null;
  return (
    <FloatingChatBarHeight value={height ?? USUAL_HEIGHT + bottom}>
      <Tabs
        tabBar={drawBar}
        screenOptions={{
          headerShown: false,
          lazy: true,
          freezeOnBlur: true,
          animation: isReduced ? 'none' : 'fade',
          transitionSpec: isReduced ? undefined : FADE,
        }}
      >
        {tabs.map(({ name, title }) => (
          <Tabs.Screen key={name} name={name} options={{ title }} />
        ))}
      </Tabs>
    </FloatingChatBarHeight>
  );
}
