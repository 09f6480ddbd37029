import '@/lib/call'; // keeps the connection open during a call
import { LocaleProvider, Stack } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { lazy, Suspense, useEffect } from 'react';
import { Platform } from 'react-native';
import { enableScreens } from 'react-native-screens';
import { direction, lang } from '@/i18n';
import { kvGet } from '@/lib/db';
import { useFeature } from '@/lib/features';
import { useNavigationBridge } from '@/lib/navigation';
import { startPerfWatchdog } from '@/lib/perf';
import { usePrefs } from '@/lib/prefs';
import { receivesUpdates } from '@/lib/shell/app-update';
import { isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { GestureRoot } from '@/platform/gesture-root';
import { KeyboardProvider } from '@/platform/keyboard';
import { colourBehindApp, nameLanguage } from '@/platform/page';
import { keepSplash } from '@/platform/splash';
import { CallAwaited } from '@/ui/call/screen';
import { ScreenFailure } from '@/ui/common/ScreenFailure';
import { DialogHost, ToastHost } from '@/ui/kit';
import {
  type ThemeMode,
  useSystemFontScaleSync,
  useTheme,
  useThemeMode,
} from '@/ui/kit/look/theme';
import { MuteSheetHost } from '@/ui/mute/MuteSheetHost';
import '@/ui/shell/newer-build';
import { AddressCheck } from '@/ui/shell/AddressCheck';
import { DesktopShell } from '@/ui/shell/DesktopShell';
import { screenOptions } from '@/ui/shell/screen-options';
import { useExit } from '@/ui/shell/use-exit';
import { useGuards } from '@/ui/shell/use-guards';
import { useIdle, useIdleServices } from '@/ui/shell/use-idle';
import { useStartGate } from '@/ui/shell/use-start-gate';

export { ScreenFailure as ErrorBoundary };

export const unstable_settings = {
  /** A link opens its screen above the tabs, so that there is a way back. */
  anchor: '(tabs)',
  /** Wraps each screen: if one fails, the stack and the address stay as they are. */
  screenErrorBoundary: ScreenFailure,
};

const OtaUpdates = lazy(async () => ({
  default: (await import('@/ui/shell/OtaUpdates')).OtaUpdates,
}));

// Also keeps the keyboard focus out of hidden tabs; phones do that by themselves.
if (Platform.OS === 'web') enableScreens();
keepSplash();
startPerfWatchdog();
nameLanguage(lang);
useThemeMode.getState().set(kvGet<ThemeMode>('theme') ?? 'system');

export default function Root() {
  useSystemFontScaleSync();
  const isOpen = useStartGate();
  useNavigationBridge(isOpen);
  useGuards(isOpen);
  const isIdle = useIdle(isOpen);
  useIdleServices(isIdle);
  useExit(isOpen);
  return isOpen ? <App isIdle={isIdle} /> : null;
}

/** The stack of screens, with the overlays that all screens share. */
function App({ isIdle }: { isIdle: boolean }) {
  const theme = useTheme();
  const mode = useThemeMode((state) => state.mode);
  const isReduced = usePrefs(({ reduceMotion }) => reduceMotion);
  const authed = useStore((state) => state.authed);
  const isSignedIn = useStore(isSettled);
  const mayRing = useFeature('direct_calls') && authed;

  useEffect(() => {
    colourBehindApp(theme.bg, theme.dark, mode === 'system' ? 'system' : 'app');
  }, [mode, theme]);

  return (
    <GestureRoot {...{ dir: direction }} style={{ flex: 1, direction }}>
      <KeyboardProvider>
        <StatusBar style={theme.dark ? 'light' : 'dark'} />
        <LocaleProvider direction={direction}>
          <DesktopShell authed={isSignedIn}>
            <Stack
              screenLayout={AddressCheck}
              screenOptions={({ route }) => ({
                headerShown: false,
                contentStyle: { backgroundColor: theme.bg },
                ...screenOptions(route.name, isReduced),
              })}
            >
              <Stack.Screen name="chat/[id]" dangerouslySingular={chatOf} />
              <Stack.Screen name="call" dangerouslySingular={inOnePlace} />
              <Stack.Screen name="room/[id]" dangerouslySingular={inOnePlace} />
            </Stack>
          </DesktopShell>
        </LocaleProvider>
        <ToastHost />
        {authed && <MuteSheetHost />}
        {mayRing && <CallAwaited />}
        <DialogHost />
        {isIdle && receivesUpdates && (
          <Suspense>
            <OtaUpdates />
          </Suspense>
        )}
      </KeyboardProvider>
    </GestureRoot>
  );
}

/** At most one stack entry for each chat. */
const chatOf = (_route: string, { id }: Record<string, unknown>) =>
  typeof id === 'string' ? id : undefined;

/** At most one room and one call are open at a time. */
const inOnePlace = (route: string) => route;
