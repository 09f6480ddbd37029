import type { NativeStackNavigationOptions } from 'expo-router';
import { isRTL } from '@/i18n';
import { isDesktop } from '@/platform/desktop';
import { INFO_ENTER } from '../kit';

type Options = NativeStackNavigationOptions;

const OWN: Readonly<Record<string, Options>> = {
  '(tabs)': { animation: 'fade' },
  '(auth)': { animation: 'fade' },
  viewer: {
    presentation: 'transparentModal',
    animation: 'fade',
    contentStyle: { backgroundColor: 'transparent' },
  },
  // Not modals: on iOS those cover the app's notices and dialogs, and the
  // screens opened above them.
  call: { animation: 'fade', gestureEnabled: false },
  'room/[id]': { animation: 'slide_from_bottom', gestureEnabled: false },
  report: { animation: 'slide_from_bottom' },
};

/** Screens that fade in. */
const PAGES = ['chat/info/[id]', 'user/[id]'];

/** Screens that slide in from the side that reading goes to. */
const PUSHED = [
  'chat/[id]',
  'group/[id]',
  'chat/admin/[id]',
  'chat/permissions/[id]',
  'chat/invites/[id]',
  'chat/members/[id]',
];

/** The transition of a screen; without one, the platform's default applies. */
export function screenOptions(route: string, isReduced: boolean): Options {
  const own = OWN[route];
  if (own) return own;
  const isStill = isDesktop || (isReduced && (PAGES.includes(route) || PUSHED.includes(route)));
  if (isStill) return { animation: 'none' };
  if (PAGES.includes(route)) return { animation: 'fade', animationDuration: INFO_ENTER.duration };
  if (PUSHED.includes(route)) return { animation: isRTL ? 'slide_from_left' : 'slide_from_right' };
  return {};
}
