/** Browsers make room for the keyboard by themselves and don't report it. */
import { Fragment, type Ref } from 'react';
import {
  ScrollView,
  type ScrollViewProps,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';

export const KeyboardProvider = Fragment;

export const KeyboardAvoidingView = ({
  behavior: _behavior,
  ...rest
}: ViewProps & { behavior: 'padding' }) => <View {...rest} />;

export interface KeyboardScrollViewProps extends ScrollViewProps {
  /** The space between the focused field and the keyboard. */
  bottomOffset?: number;
  ref?: Ref<ScrollView>;
}

let gutter: string | undefined;

/**
 * Reserves space for the scroll bar on both sides of a form, so that nothing moves when the bar
 * appears. Browsers with overlay scroll bars need none: it would stay empty.
 */
function gutterForBar(): string {
  if (gutter) return gutter;
  const probe = document.body.appendChild(document.createElement('div'));
  probe.style.overflow = 'scroll';
  gutter = probe.offsetWidth > probe.clientWidth ? 'stable both-edges' : 'auto';
  probe.remove();
  return gutter;
}

/** The browser scrolls to the focused field and keeps `bottomOffset` free below it. */
export const KeyboardScrollView = ({ bottomOffset, style, ...rest }: KeyboardScrollViewProps) => (
  <ScrollView
    {...rest}
    style={[
      { scrollPaddingBottom: bottomOffset, scrollbarGutter: gutterForBar() } as ViewStyle,
      style,
    ]}
  />
);

/** A mouse implies a physical keyboard. */
export const hasRealKeyboard = (): boolean => matchMedia('(pointer: fine)').matches;

export const isKeyboardReported = false;

type Moved = (event: { height: number }) => void;

export const useKeyboardHandler = (
  _handler: Partial<Record<'onMove' | 'onInteractive' | 'onEnd', Moved>>,
  _deps?: unknown[],
): void => undefined;

const NOTHING = { get: () => 0 };

export const useKeyboardHeight = () => NOTHING;

export const watchKeyboard =
  (_changed: (isUp: boolean) => void): (() => void) =>
  () =>
    undefined;

const FIELDS = 'textarea, input, [contenteditable]';

/** The browser shrinks the window for the keyboard, so nothing is covered. */
export function watchWriting(changed: (covered: number | null) => void): () => void {
  const look = () => changed(document.activeElement?.matches(FIELDS) ? 0 : null);
  look();
  document.addEventListener('focusin', look);
  document.addEventListener('focusout', look);
  return () => {
    document.removeEventListener('focusin', look);
    document.removeEventListener('focusout', look);
  };
}
