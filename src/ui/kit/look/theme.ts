/** Colours, fonts and sizes of every screen. Text has a contrast of at least 4.5 to its ground. */
import { useEffect } from 'react';
import { Appearance, Dimensions } from 'react-native';
import { create } from 'zustand';
import { inputAlignment } from '@/i18n';
import { BRAND } from '@/lib/brand';
import { followSetting, INTERFACE_FONT_KEY, kvGet, kvSet } from '@/lib/db';
import { legible } from './legible';

export { BRAND };
export { fonts, latinFonts } from './fonts';

const light = {
  dark: false,
  bg: BRAND.colors.bg,
  /** Cards, sheets, rows. */
  surface: '#FFFFFF',
  /** Secondary buttons, inputs, boxes inside a card. */
  surface2: '#F0F2F5',
  line: '#E2E5E9',
  ink: BRAND.colors.ink,
  ink2: '#4A5560',
  ink3: '#666D73',
  /** The brand's accent, dark enough for text on every ground of this theme. */
  accent: legible(BRAND.colors.accent, BRAND.colors.accentSoft),
  accentInk: '#FFFFFF',
  /** The send button and floating buttons. */
  send: '#2F86E0',
  accentSoft: BRAND.colors.accentSoft,
  /** The user's own bubbles. */
  mine: '#EFFDDE',
  mineInk: '#0F1B0C',
  mineLink: '#196EB1',
  bar: '#446A8D',
  barInk: '#FFFFFF',
  barInk2: 'rgba(255,255,255,0.85)',
  /** Delivery ticks and done marks. */
  check: '#49A048',
  badge: '#4DC95B',
  /** Other people's bubbles. */
  theirs: '#FFFFFF',
  danger: '#C9372C',
  warn: '#966319',
  /** Small labels, and the flash over a message that was jumped to. */
  gold: '#F2C14E',
  /** The shade behind a sheet. */
  overlay: 'rgba(10,14,16,0.45)',
};

export type Theme = typeof light;

const dark: Theme = {
  dark: true,
  bg: BRAND.colors.bgDark,
  surface: '#1E2A36',
  surface2: '#253341',
  line: '#2B3947',
  ink: '#F1F4F7',
  ink2: '#B7C3CF',
  ink3: '#97A5B1',
  accent: BRAND.colors.accentDark,
  accentInk: '#FFFFFF',
  send: '#3D97EE',
  accentSoft: BRAND.colors.accentSoftDark,
  mine: '#2B5278',
  mineInk: '#FFFFFF',
  mineLink: '#A9D8FF',
  bar: '#1E2A36',
  barInk: '#F1F4F7',
  barInk2: '#97A5B1',
  check: '#6CB8F2',
  badge: '#64B5EF',
  theirs: '#1E2A36',
  danger: '#F17368',
  warn: '#E0A43A',
  gold: '#F2C14E',
  overlay: 'rgba(0,0,0,0.6)',
};

export type ThemeMode = 'system' | 'light' | 'dark';

interface Mode {
  mode: ThemeMode;
  isDeviceDark: boolean;
  set: (mode: ThemeMode) => void;
}

const isDark = (scheme: unknown) => scheme === 'dark';

export const useThemeMode = create<Mode>((set) => ({
  mode: 'system',
  isDeviceDark: isDark(Appearance.getColorScheme()),
  set: (mode) => set({ mode }),
}));

const MODE_KEY = 'theme';

/** Applies the user's choice and stores it. */
export function setThemeMode(mode: ThemeMode): void {
  useThemeMode.getState().set(mode);
  kvSet(MODE_KEY, mode);
}

followSetting(MODE_KEY, (mode) => useThemeMode.getState().set(mode as ThemeMode));

// One listener for the app, since every text on the screen uses the theme.
Appearance.addChangeListener(({ colorScheme }) => {
  useThemeMode.setState({ isDeviceDark: isDark(colorScheme) });
});

export const useTheme = (): Theme =>
  useThemeMode(({ mode, isDeviceDark }) =>
    (mode === 'system' ? isDeviceDark : mode === 'dark') ? dark : light,
  );

export const radius = { s: 6, m: 10, l: 14 };

/** Phones swap left and right in a right-to-left layout, so "left" is where reading starts. */
export const TEXT_START = 'left';
/** Inputs aren't swapped, so this is the real side. */
export const INPUT_RIGHT = inputAlignment;

/** The interface text sizes to choose from, in percent. */
export const INTERFACE_FONT_STEPS = [85, 92, 100, 108, 116, 125, 135];
export const DEFAULT_INTERFACE_FONT_PERCENT = 100;
const LARGEST_SCALE = 1.5;

const storedPercent = kvGet<number>(INTERFACE_FONT_KEY);

const useSizes = create(() => ({
  percent:
    INTERFACE_FONT_STEPS.find((step) => step === storedPercent) ?? DEFAULT_INTERFACE_FONT_PERCENT,
  /** The text size set on the device; 1 is its default. */
  systemScale: Dimensions.get('window').fontScale,
}));

export const useInterfaceFontPercent = (): number => useSizes((state) => state.percent);

/** The factor of every text size. The device's own text size is in it. */
export const useInterfaceScale = (): number =>
  useSizes(({ percent, systemScale }) =>
    Math.min(LARGEST_SCALE, ((systemScale > 0 ? systemScale : 1) * percent) / 100),
  );

export function setInterfaceFontPercent(percent: number): void {
  if (percent === useSizes.getState().percent) return;
  kvSet(INTERFACE_FONT_KEY, percent);
  useSizes.setState({ percent });
}

followSetting(INTERFACE_FONT_KEY, (percent) => useSizes.setState({ percent: percent as number }));

/** Pictures grow less than the text beside them. */
export const useAvatarSize = (base: number): number =>
  Math.round(base * Math.sqrt(useInterfaceScale()));

/** Follows the device's text size while the caller is on screen. */
export function useSystemFontScaleSync(): void {
  useEffect(() => {
    const follow = (systemScale: number) => useSizes.setState({ systemScale });
    follow(Dimensions.get('window').fontScale);
    const listener = Dimensions.addEventListener('change', ({ window }) =>
      follow(window.fontScale),
    );
    return () => listener.remove();
  }, []);
}
