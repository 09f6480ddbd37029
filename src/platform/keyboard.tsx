/** A browser makes room for its keyboard by itself, and tells nobody of it. */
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
  /** The room left between the field that is being written in and the keyboard. */
  bottomOffset?: number;
  ref?: Ref<ScrollView>;
}

let gutter: string | undefined;

/**
 * A form's bar has its place from the beginning, and the other side as much: nothing is to move while somebody writes.
 * Where a browser hides its bars, a gutter would leave their place empty all the same.
 */
function gutterForBar(): string {
  if (gutter) return gutter;
  const probe = document.body.appendChild(document.createElement('div'));
  probe.style.overflow = 'scroll';
  gutter = probe.offsetWidth > probe.clientWidth ? 'stable both-edges' : 'auto';
  probe.remove();
  return gutter;
}

/** The browser scrolls to the field, and leaves as much room as the view wants. */
export const KeyboardScrollView = ({ bottomOffset, style, ...rest }: KeyboardScrollViewProps) => (
  <ScrollView
    {...rest}
    style={[
      { scrollPaddingBottom: bottomOffset, scrollbarGutter: gutterForBar() } as ViewStyle,
      style,
    ]}
  />
);

/** Whoever points with a mouse types on keys. */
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

/** The window itself gets lower for a keyboard, so that none of it is covered. */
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
