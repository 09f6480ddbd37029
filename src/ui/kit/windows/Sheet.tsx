import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { useKeyboardHeight } from '@/platform/keyboard';
import { Press } from '../buttons/Press';
import { useFieldInSight } from '../fields/use-field-in-sight';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { useTheme } from '../look/theme';
import { Frozen } from '../motion/Frozen';
import { SHEET_ENTER, SHEET_EXIT, useReducedMotion } from '../motion/motion';
import { columns } from '../screen/columns';
import { Txt } from '../text/Txt';
import { DialogHost } from './Dialog';
import { dimmingNow, leave, takeOverDimming } from './leaving-windows';
import { useBelowNotices } from './notice-floor';
import { Outside, Overlay } from './Overlay';
import { ToastHost } from './Toast';

export interface SheetProps {
  open: boolean;
  /** Must set `open` to false. Otherwise the sheet comes back into view. */
  onClose: () => void;
  children?: ReactNode;
  /** Stays below the scrolling body. It usually has the buttons of a form. */
  footer?: ReactNode;
  bodyStyle?: StyleProp<ViewStyle>;
  /** Keeps the focused field above the keyboard. */
  keyboardAware?: boolean;
  /** Takes the full height, so that fields don't move when others come and go. */
  tall?: boolean;
  /** Set while the sheet's action runs: the user can't close it. */
  locked?: boolean;
  /** What screen readers call it. */
  accessibilityLabel?: string;
}

const RISE = 42;
/** The grabber with the space around it. */
const TOP = 20;
/** The space between the panel's content and the system's bar. */
const END = 16;
/** The owner's time to close the sheet after `onClose`. Then it comes back into view. */
const GRACE_MS = 50;

/** A panel that rises from the bottom of the screen. Its exit is the same however it closes. */
export function Sheet({ open, ...rest }: SheetProps) {
  const [visit, setVisit] = useState({ number: 0, isOpen: false, isThere: false });
  if (open !== visit.isOpen) {
    setVisit({ number: visit.number + Number(open), isOpen: open, isThere: true });
  }
  const left = () => setVisit((now) => (now.isOpen ? now : { ...now, isThere: false }));
  return open || visit.isThere ? (
    <Panel key={visit.number} {...rest} open={open} onLeft={left} />
  ) : null;
}

/**
 * The two ways to close. The user's: the sheet leaves, then calls `onClose`. The owner's: `open`
 * becomes false, then the sheet leaves.
 */
function useLeaving({ open, onClose, onLeft }: Pick<PanelProps, 'open' | 'onClose' | 'onLeft'>) {
  const isReduced = useReducedMotion();
  const [isLeaving, setIsLeaving] = useState(false);
  const isOut = useRef(false);
  if (!open && !isLeaving) setIsLeaving(true);

  const end = useEffectEvent(() => {
    isOut.current = true;
    if (open) onClose();
    else onLeft();
  });
  useEffect(() => {
    if (!isLeaving) return undefined;
    isOut.current = false;
    let timer = setTimeout(
      () => {
        end();
        timer = setTimeout(() => setIsLeaving(false), GRACE_MS);
      },
      isReduced ? 0 : SHEET_EXIT.duration,
    );
    return () => clearTimeout(timer);
  }, [isLeaving, isReduced]);
  useEffect(() => {
    if (!open && isOut.current) end();
  }, [open]);

  const dismiss = () => {
    if (isLeaving) return;
    if (isReduced) onClose();
    else setIsLeaving(true);
  };
  return { isLeaving, dismiss, isReduced };
}

interface PanelProps extends SheetProps {
  onLeft: () => void;
}

function Panel(props: PanelProps) {
  const { children, footer, bodyStyle, keyboardAware, tall, locked, accessibilityLabel } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const { isLeaving, dismiss, isReduced } = useLeaving(props);
  const close = () => {
    if (!locked) dismiss();
  };

  const [wasDimmed] = useState(dimmingNow);
  const dimming = useSharedValue(isReduced ? 1 : wasDimmed);
  const progress = useSharedValue(isReduced ? 1 : 0);
  useEffect(() => {
    const to = isLeaving ? 0 : 1;
    const timing = isLeaving ? SHEET_EXIT : SHEET_ENTER;
    progress.set(isReduced ? to : withTiming(to, timing));
    dimming.set(isReduced ? to : withTiming(to, timing));
  }, [dimming, isLeaving, isReduced, progress]);
  useEffect(() => takeOverDimming(), []);
  const end = useEffectEvent(props.onLeft);
  useEffect(() => {
    if (!isLeaving) return undefined;
    return leave({
      dimming: () => dimming.get(),
      handOver: () => dimming.set(0),
      end: () => end(),
    });
  }, [dimming, isLeaving]);

  const keyboard = useKeyboardHeight();
  const dimmed = useAnimatedStyle(() => ({ opacity: dimming.get() }));
  const risen = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: (1 - progress.get()) * RISE }],
    paddingBottom: Math.max(insets.bottom + END, Math.abs(keyboard.get()) + 10),
  }));

  const inSight = useFieldInSight(!!keyboardAware);
  const highest = window.height - insets.top - 8;
  const hasFooter = footer !== undefined && footer !== null && footer !== false;
  const [bodyHeight, setBodyHeight] = useState(0);
  const [footerHeight, setFooterHeight] = useState(0);
  const buttons = hasFooter ? footerHeight + END : 0;
  useBelowNotices(isLeaving ? 0 : buttons, isLeaving ? 0 : TOP + bodyHeight + buttons);
  return (
    <Overlay label={accessibilityLabel} isLeaving={isLeaving} onRequestClose={close}>
      <View style={styles.window}>
        <Animated.View style={[StyleSheet.absoluteFill, dimmed]}>
          <Outside onPress={close} color={theme.overlay} />
        </Animated.View>
        <Animated.View
          accessibilityViewIsModal={!isLeaving}
          onAccessibilityEscape={close}
          style={[
            columns.panel,
            styles.panel,
            { backgroundColor: theme.surface, maxHeight: highest },
            tall && { height: highest },
            risen,
          ]}
        >
          <Frozen isFrozen={!props.open}>
            <View style={[styles.grabber, { backgroundColor: theme.line }]} />
            <ScrollView
              {...inSight}
              onLayout={({ nativeEvent: { layout } }) => {
                setBodyHeight(layout.height);
                inSight.onLayout?.();
              }}
              keyboardShouldPersistTaps="handled"
              style={[styles.body, tall && styles.tall]}
              contentContainerStyle={bodyStyle}
            >
              {/* The panel keeps clear of the system's bars, so its content needn't. */}
              <SafeAreaInsetsContext value={{ ...insets, top: 0, bottom: 0 }}>
                {children}
              </SafeAreaInsetsContext>
            </ScrollView>
            {hasFooter && (
              <View
                onLayout={({ nativeEvent: { layout } }) => setFooterHeight(layout.height)}
                style={[styles.footer, { borderTopColor: theme.line }]}
              >
                {footer}
              </View>
            )}
          </Frozen>
        </Animated.View>
      </View>
      {!isLeaving && (
        <>
          <ToastHost />
          <DialogHost />
        </>
      )}
    </Overlay>
  );
}

/** The title of a form in a sheet. */
export const SheetTitle = ({ children }: { children: string }) => (
  <Txt w="bold" size={18} accessibilityRole="header">
    {children}
  </Txt>
);

export interface SheetItemProps {
  icon: IconName;
  title: string;
  onPress: () => void;
  danger?: boolean;
  /** For one of several choices: whether it is the current one. */
  isChosen?: boolean;
}

export function SheetItem({ icon, title, onPress, danger, isChosen }: SheetItemProps) {
  const theme = useTheme();
  return (
    <Press
      onPress={onPress}
      accessibilityLabel={title}
      accessibilityState={{ selected: isChosen }}
      style={styles.item}
    >
      <Icon name={icon} color={danger ? theme.danger : theme.ink2} />
      <Txt size={16} color={danger ? theme.danger : theme.ink} style={styles.itemTitle}>
        {title}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, justifyContent: 'flex-end' },
  panel: { borderTopLeftRadius: 16, borderTopRightRadius: 16, paddingTop: 8 },
  grabber: { width: 40, height: 4, borderRadius: 2, alignSelf: 'center', marginBottom: 8 },
  body: { flexGrow: 0, flexShrink: 1 },
  tall: { flexGrow: 1 },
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
