/*
 * Checks how the theme picks dark or light, whether its colours have enough contrast, and how
 * texts and avatars grow with the app's and the device's text size. The theme module keeps its
 * mode and text size outside of any component, so state carries over between tests, and what it
 * reads or subscribes to while loading must be prepared first.
 */
import { act, renderHook } from '@testing-library/react-native';
import { Appearance, Dimensions } from 'react-native';
import { INTERFACE_FONT_KEY, kvGet, kvSet } from '@/lib/db';
import { contrast } from '@/ui/kit/look/legible';

jest.mock('@/platform/locales', () => ({ deviceLanguages: () => ['en'] }));

const follows = jest.spyOn(Appearance, 'addChangeListener');

// The theme reads the stored text size as it loads.
kvSet(INTERFACE_FONT_KEY, 125);
/**
 * Loaded with require, since an import would run before the spy and the stored size above were in
 * place.
 */
const theme = require('@/ui/kit/look/theme') as typeof import('@/ui/kit/look/theme');
const { bubbleColours } =
  require('@/ui/common/bubble-colours') as typeof import('@/ui/common/bubble-colours');

test.each([
  ['system', 'unspecified', false],
  ['system', 'dark', true],
  ['light', 'dark', false],
  ['dark', 'light', true],
] as const)('the mode "%s" on a device set to %s is dark: %s', (mode, device, dark) => {
  const { result } = renderHook(theme.useTheme);
  act(() => {
    // Plays a change of the device's setting to every listener that the spy has recorded.
    for (const [follow] of follows.mock.calls) follow({ colorScheme: device });
    theme.useThemeMode.getState().set(mode);
  });
  expect(result.current.dark).toBe(dark);
});

test.each(['light', 'dark'] as const)(
  'texts are legible on every background of the %s theme',
  (mode) => {
    const { result } = renderHook(theme.useTheme);
    act(() => theme.useThemeMode.getState().set(mode));
    const colours = result.current;
    // Collects each pair of colours that falls short together with its contrast, so one failure
    // names them all.
    const pale = (['ink', 'ink2', 'ink3', 'accent', 'mineLink', 'danger', 'warn'] as const).flatMap(
      (ink) =>
        (['bg', 'surface', 'surface2'] as const)
          .map((ground) => [ink, ground, contrast(colours[ink], colours[ground])] as const)
          .filter(([, , found]) => found < 4.5),
    );
    expect(pale).toEqual([]);
    expect(contrast(colours.accent, colours.accentSoft)).toBeGreaterThan(4.5);
    expect(contrast(colours.barInk, colours.bar)).toBeGreaterThan(4.5);
    for (const isPrivate of [false, true]) {
      const { background, tick } = bubbleColours(colours, true, isPrivate);
      expect(contrast(tick, background)).toBeGreaterThanOrEqual(3);
    }
  },
);

test('texts and pictures follow the text sizes of the app and of the device', () => {
  expect(renderHook(theme.useInterfaceFontPercent).result.current).toBe(125);
  const { result } = renderHook(() => {
    theme.useSystemFontScaleSync();
    return [theme.useInterfaceScale(), theme.useAvatarSize(40)];
  });
  const shown = (percent: number, fontScale: number) => {
    act(() => {
      theme.setInterfaceFontPercent(percent);
      Dimensions.set({ window: { ...Dimensions.get('window'), fontScale } });
    });
    return result.current;
  };
  // The expected avatars fit 40 times the square root of the scale: 1.25 gives 44.7, shown as 45,
  // and 1.5 gives 48.99, shown as 49.
  expect(shown(125, 1)).toEqual([1.25, 45]);
  expect(shown(85, 1)).toEqual([0.85, 37]);
  // A font scale of 0 from the device counts as 1.
  expect(shown(100, 0)).toEqual([1, 40]);
  // 1.35 × 1.3 would be 1.755, but the scale stops at 1.5. The stored percentage stays 135.
  expect(shown(135, 1.3)).toEqual([1.5, 49]);
  expect(kvGet(INTERFACE_FONT_KEY)).toBe(135);
});
