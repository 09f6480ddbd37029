/*
 * Wraps Touchable with what pressable things share: a role, states for screen readers, keys in the
 * page, a vibration and fading while disabled. A press first passes isStrayTap, then vibrates, and
 * only then reaches the caller's onPress. Long presses go straight to the caller.
 */
import { type ReactNode, type Ref, useId } from 'react';
import {
  type GestureResponderEvent,
  Platform,
  type PressableProps,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native';
import { isRTL } from '@/i18n';
import { haptic as feel } from '@/platform/haptics';
import { spokenIn } from '../text/spoken-in';
import { languageToSay } from '../text/text-analysis';
import { isStrayTap } from './stray-tap';
import { Touchable } from './Touchable';

const LONG_PRESS_MS = 480;
const DISABLED_OPACITY = 0.45;

export interface PressProps extends Omit<PressableProps, 'style' | 'children' | 'ref'> {
  ref?: Ref<View>;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Whether it fades while it is disabled. */
  dim?: boolean;
  /** Whether a press vibrates. */
  haptic?: boolean;
}

/**
 * In the page, Space presses only buttons. This adds it for switches, tabs and menu items, and
 * Enter for links.
 */
const pressedBy = (wanted: ' ' | 'Enter') => ({
  onKeyDownCapture: (event: KeyboardEvent) => {
    // Keys that come from something inside, such as a space typed into a field, must not press the
    // whole element.
    if (event.key !== wanted || event.target !== event.currentTarget) return;
    // Stops what the browser does with the key by itself, such as scrolling on Space.
    event.preventDefault();
    (event.currentTarget as HTMLElement).click();
  },
});
const BY_SPACE = pressedBy(' ');
const BY_ENTER = pressedBy('Enter');
const keysOf = (role: string) => (role === 'button' ? {} : role === 'link' ? BY_ENTER : BY_SPACE);

/**
 * In the page, `aria-selected` is for tabs alone: buttons take `aria-pressed`, other roles neither.
 */
function chosen(role: string, selected: boolean | undefined): object {
  if (Platform.OS !== 'web' || role === 'tab') return { 'aria-selected': selected };
  return role === 'button' ? { 'aria-pressed': selected } : {};
}

/** The base of everything that can be pressed. */
export function Press({
  onPress,
  onLongPress,
  style,
  disabled,
  dim = true,
  haptic = true,
  accessibilityRole,
  accessibilityState,
  ...rest
}: PressProps) {
  // The same order of precedence as for the role handed on below. Keys and selected state depend
  // on it, so the two must agree.
  const role = rest.role ?? accessibilityRole ?? 'button';
  // Only `disabled` blocks presses. A `disabled` in accessibilityState is announced, but neither
  // blocks nor fades.
  const isDisabled = !!disabled;

  // Tells this element from others, so that quick repeated taps on the same one all count.
  const own = useId();
  const press = (event: GestureResponderEvent) => {
    if (isStrayTap(event, own)) return;
    if (haptic) feel('selection');
    onPress?.(event);
  };

  // The order of the spreads matters: the caller's props override the aria values above them, but
  // not the keys, `disabled` and handlers below.
  return (
    <Touchable
      accessibilityRole={rest.role ? undefined : (accessibilityRole ?? 'button')}
      aria-busy={accessibilityState?.busy}
      aria-checked={accessibilityState?.checked}
      aria-expanded={accessibilityState?.expanded}
      {...chosen(role, accessibilityState?.selected)}
      {...(rest.accessibilityLabel && spokenIn(languageToSay(rest.accessibilityLabel, isRTL)))}
      {...rest}
      {...(Platform.OS === 'web' && !isDisabled ? keysOf(role) : {})}
      aria-disabled={isDisabled || !!accessibilityState?.disabled}
      disabled={isDisabled}
      onPress={press}
      onLongPress={onLongPress}
      delayLongPress={onLongPress ? LONG_PRESS_MS : undefined}
      style={[style, isDisabled && dim && { opacity: DISABLED_OPACITY }]}
    />
  );
}
