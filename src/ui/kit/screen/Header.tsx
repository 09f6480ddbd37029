/*
 * Draws the bar at the top of a screen, with a back arrow, a title and subtitle or other content,
 * and a slot at the end. Rendering it also acts outside the bar: while its screen is in front, it
 * sets the status bar's icons and the page title. The arrow looks up `lastStep` when pressed, so
 * it undoes the latest step registered by a screen in front, and calls `goBack` only if there is
 * none.
 */
import { setStatusBarStyle } from 'expo-status-bar';
import { type ReactNode, useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { goBackOr } from '@/lib/navigation';
import { Press } from '../buttons/Press';
import { Icon } from '../look/Icon';
import { useInterfaceScale, useTheme } from '../look/theme';
import { Txt } from '../text/Txt';
import { MovingTitle } from './MovingTitle';
import { usePageTitle } from './use-page-title';
import { useScreenFocus } from './use-screen-focus';
import { lastStep } from './use-step-back';

/** Goes to the screen below, or to the start if there is none. */
export const goBack = (): void => goBackOr('/');

/** Uses light icons in the status bar while the caller's screen is in front. */
export function useLightStatusBar(): void {
  const isFocused = useScreenFocus();
  const { dark } = useTheme();
  useEffect(() => {
    if (!isFocused) return undefined;
    setStatusBarStyle('light');
    // Runs on blur, on unmount and when `dark` changes. After a theme change in front, the effect
    // sets light icons again at once; after leaving, a light theme gets its dark icons back.
    return () => setStatusBarStyle(dark ? 'light' : 'dark');
  }, [dark, isFocused]);
}

export interface HeaderProps {
  title?: string;
  subtitle?: string;
  /** At the end, as a rule a `HeaderAction` or a `Press` with an icon. */
  right?: ReactNode;
  /**
   * True if left out. Without the arrow, the title gets 10 points of padding at its start.
   */
  back?: boolean;
  /**
   * Makes title and subtitle one button. Has no effect beside `children`, which take the place of
   * both.
   */
  onTitle?: () => void;
  /** In place of the title and subtitle. */
  children?: ReactNode;
}

export function Header({ title, subtitle, right, back = true, onTitle, children }: HeaderProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const isLarge = useInterfaceScale() >= 1.25;
  useLightStatusBar();
  // Also applies when `children` replace the visible title, so such a header can still name the
  // page.
  usePageTitle(title);
  const place = [styles.title, !back && styles.first];
  const texts = (
    <>
      {title ? (
        <MovingTitle
          title={title}
          w="bold"
          size={18}
          color={theme.barInk}
          accessibilityRole="header"
        />
      ) : null}
      {subtitle ? (
        <Txt
          size={12.5}
          color={theme.barInk2}
          numberOfLines={isLarge ? 2 : 1}
          style={styles.subtitle}
        >
          {subtitle}
        </Txt>
      ) : null}
    </>
  );
  // The top inset is padding, so the bar's colour fills the space behind the status bar while the
  // row starts below it. Only null or undefined `children` fall back to the texts; `false` leaves
  // that place empty.
  return (
    <View style={{ backgroundColor: theme.bar, paddingTop: top }}>
      <View style={styles.row}>
        {back && (
          <Press
            onPress={() => (lastStep() ?? goBack)()}
            hitSlop={8}
            accessibilityLabel={t('common.back')}
            style={styles.back}
          >
            <Icon name="back" size={24} color={theme.barInk} />
          </Press>
        )}
        {children ??
          (onTitle ? (
            <Pressable onPress={onTitle} accessibilityRole="button" style={place}>
              {texts}
            </Pressable>
          ) : (
            <View style={place}>{texts}</View>
          ))}
        {right}
      </View>
    </View>
  );
}

/** A text button at the end of a header. */
export function HeaderAction({ title, onPress }: { title: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Press onPress={onPress} accessibilityLabel={title} style={styles.action}>
      <Txt w="bold" size={14} color={theme.barInk} center>
        {title}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
  },
  back: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, minWidth: 0, paddingVertical: 4 },
  subtitle: { paddingHorizontal: 2 },
  first: { paddingStart: 10 },
  action: {
    maxWidth: '46%',
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 10,
    paddingVertical: 5,
  },
});
