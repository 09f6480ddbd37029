import { type BottomTabBarProps, Tabs } from 'expo-router/js-tabs';
import { useCallback, useState } from 'react';
import { Easing } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { FloatingChatBarHeight, SEGMENT, useReducedMotion } from '@/ui/kit';
import { TabBar } from '@/ui/tabs/TabBar';
import { tabs } from '@/ui/tabs/tabs';

export { ScreenFailure as ErrorBoundary } from '@/ui/shell/ScreenFailure';

/** The bar's height before it is measured. */
const USUAL_HEIGHT = 75;

const FADE = {
  animation: 'timing',
  config: { duration: SEGMENT.duration, easing: Easing.out(Easing.cubic) },
} as const;

export default function TabsLayout() {
  const { bottom } = useSafeAreaInsets();
  const isSignedIn = useStore(isSettled);
  const isReduced = useReducedMotion();
  const [height, setHeight] = useState<number>();
  const drawBar = useCallback(
    ({ state }: BottomTabBarProps) => <TabBar state={state} onFloatingHeight={setHeight} />,
    [],
  );
  // They lie beneath every screen that a link opens, the sign-in too.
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
