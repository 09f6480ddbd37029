/*
 * Draws a panel that slides up over a dimmed backdrop, with a scrolling body and an optional fixed
 * footer. One shared progress value, from 0 for hidden to 1 for open, drives both backdrop and
 * panel. Taps outside, the back button and the accessibility escape all go through dismiss, which
 * plays the exit before it asks the owner to close. The owner decides: if it keeps the sheet open,
 * the panel rises again.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useKeyboardHeight } from '@/platform/keyboard';
import { useTheme } from '../theme';
import { DialogHost } from './Dialog';
import { Icon } from './Icon';
import { SHEET_ENTER, SHEET_EXIT, useReducedMotion } from './motion';
import { Outside, Overlay } from './Overlay';
import type { IconName } from './Pictogram';
import { Press } from './Press';
import { ToastHost } from './Toast';
import { Txt } from './Txt';
import { useFieldInSight } from './use-field-in-sight';

export interface SheetProps {
  open: boolean;
  /** Asks for `open` to become false. A sheet that stays open comes back into view. */
  onClose: () => void;
  children?: ReactNode;
  /** Stays below the body, as a rule with the buttons of a form. */
  footer?: ReactNode;
  bodyStyle?: StyleProp<ViewStyle>;
  /** Keeps the field that is being written in above the keyboard. */
  keyboardAware?: boolean;
  /** While it is set nothing closes the sheet from within: its action runs. */
  locked?: boolean;
  /** What screen readers call it. */
  accessibilityLabel?: string;
}

const RISE = 42;
/** For the owner to let the sheet go; after that it comes back into view. */
const GRACE_MS = 50;

/** A panel that rises from the bottom of the screen. */
export function Sheet({ open, ...rest }: SheetProps) {
  // Mounting the panel only while it is open gives each opening fresh state, and closing removes
  // it at once, without an exit of its own.
  return open ? <OpenSheet {...rest} /> : null;
}

function OpenSheet({
  onClose,
  children,
  footer,
  bodyStyle,
  keyboardAware,
  locked,
  accessibilityLabel,
}: Omit<SheetProps, 'open'>) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const isReduced = useReducedMotion();
  const [isLeaving, setIsLeaving] = useState(false);
  // Holds the exit timer and then the grace timer. They never wait at the same time, so one ref is
  // enough for the cleanup.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const progress = useSharedValue(isReduced ? 1 : 0);

  useEffect(() => {
    // Also when the sheet was to leave and its owner kept it.
    if (!isLeaving) progress.set(isReduced ? 1 : withTiming(1, SHEET_ENTER));
  }, [isLeaving, isReduced, progress]);
  // Without this, a sheet removed during its exit would still call onClose later.
  useEffect(() => () => clearTimeout(timer.current), []);

  const dismiss = () => {
    // A second tap during the exit must not start another timer, or onClose would run twice.
    if (locked || isLeaving) return;
    // Progress stays at 1 here, so a sheet that its owner keeps needs no way back.
    if (isReduced) {
      onClose();
      return;
    }
    setIsLeaving(true);
    progress.set(withTiming(0, SHEET_EXIT));
    // The owner hears of it only after the exit has played, because setting open to false unmounts
    // the panel immediately.
    timer.current = setTimeout(() => {
      onClose();
      // If the sheet is still mounted by then, clearing isLeaving runs the effect above, which
      // brings progress back to 1.
      timer.current = setTimeout(() => setIsLeaving(false), GRACE_MS);
    }, SHEET_EXIT.duration);
  };

  const keyboard = useKeyboardHeight();
  const dimmed = useAnimatedStyle(() => ({ opacity: progress.get() }));
  // At progress 0.5 the panel sits 21 below its place, at half opacity. The padding takes the
  // larger need: with a bottom inset of 34 it is 50 while the keyboard is away, and 310 with a
  // keyboard of 300. The absolute value makes the sign of the keyboard height irrelevant.
  const risen = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: (1 - progress.get()) * RISE }],
    paddingBottom: Math.max(insets.bottom + 16, Math.abs(keyboard.get()) + 10),
  }));

  const inSight = useFieldInSight(!!keyboardAware);
  // A condition that yields false or null leaves out the footer's dividing line and padding as
  // well.
  const hasFooter = footer !== undefined && footer !== null && footer !== false;
  // The overlay isn't told about isLeaving, so the back button still reaches dismiss during the
  // exit and is ignored there. The toast and dialog hosts come after the panel, inside the same
  // window, so that they appear above it.
  return (
    <Overlay label={accessibilityLabel} onRequestClose={dismiss}>
      <View style={[styles.window, isLeaving && styles.still]}>
        <Animated.View style={[StyleSheet.absoluteFill, dimmed]}>
          <Outside onPress={dismiss} color={theme.overlay} />
        </Animated.View>
        <Animated.View
          accessibilityViewIsModal
          onAccessibilityEscape={dismiss}
          style={[
            styles.panel,
            { backgroundColor: theme.surface, maxHeight: window.height - insets.top - 8 },
            risen,
          ]}
        >
          <View style={[styles.grabber, { backgroundColor: theme.line }]} />
          <ScrollView
            {...inSight}
            keyboardShouldPersistTaps="handled"
            style={styles.body}
            contentContainerStyle={bodyStyle}
          >
            {children}
          </ScrollView>
          {hasFooter && (
            <View style={[styles.footer, { borderTopColor: theme.line }]}>{footer}</View>
          )}
        </Animated.View>
      </View>
      <ToastHost />
      <DialogHost />
    </Overlay>
  );
}

export interface SheetItemProps {
  icon: IconName;
  title: string;
  onPress: () => void;
  danger?: boolean;
}

/** An action in a sheet. */
export function SheetItem({ icon, title, onPress, danger }: SheetItemProps) {
  const theme = useTheme();
  return (
    <Press onPress={onPress} accessibilityLabel={title} style={styles.item}>
      <Icon name={icon} color={danger ? theme.danger : theme.ink2} />
      <Txt size={16} color={danger ? theme.danger : theme.ink} style={styles.itemTitle}>
        {title}
      </Txt>
    </Press>
  );
}

/**
 * The body shrinks but doesn't grow: short content keeps the panel low, and long content scrolls
 * once the panel reaches its maximum height, while the footer keeps its full size.
 */
const styles = StyleSheet.create({
  window: { flex: 1, justifyContent: 'flex-end' },
  still: { pointerEvents: 'none' },
  panel: { borderTopLeftRadius: 16, borderTopRightRadius: 16, paddingTop: 8 },
  grabber: { width: 40, height: 4, borderRadius: 2, alignSelf: 'center', marginBottom: 8 },
  body: { flexGrow: 0, flexShrink: 1 },
  footer: {
    flexShrink: 0,
    gap: 8,
    paddingHorizontal: 16,
    paddingTop: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  item: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 20,
    paddingVertical: 8,
  },
  itemTitle: { flex: 1, minWidth: 0 },
});
