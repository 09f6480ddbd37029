import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  Keyboard,
  Platform,
  type TextInput,
  useWindowDimensions,
} from 'react-native';
import { useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { hasRealKeyboard, isKeyboardReported, useKeyboardHandler } from '@/platform/keyboard';
import { quadOut, useEscape, useScreenFocus, useStepBack } from '../../../kit';
import { takeKeyboardPlace } from '../../use-is-cramped';

const PANEL_HEIGHT = 300;
/** Height kept for what is above the panel. Small or enlarged screens get a lower panel. */
const OTHERS_HEIGHT = 240;
const LEAST_HEIGHT = 120;

const MARGIN = 8;
const MOVE = { duration: 120, easing: quadOut };
const COLLAPSE = { ...MOVE, duration: 110 };
/** Time for the keyboard to cover the panel, which then closes even if no keyboard has opened. */
const KEYBOARD_PAUSE_MS = isKeyboardReported ? 450 : 0;

const hasFocus = (element: unknown): boolean =>
  Platform.OS === 'web' && element === document.activeElement;

/** Whether the button was pressed by keyboard. Mouse and touch leave the focus in the field. */
const isPressedByKeys = ({ currentTarget }: GestureResponderEvent) => hasFocus(currentTarget);

/**
 * The emoji panel takes the keyboard's place and gives it back. Their heights complement each other
 * in every frame, so that the content above stays in place.
 */
export function usePanel(field: RefObject<TextInput | null>, hasPlace: boolean) {
  const left = useWindowDimensions().height - OTHERS_HEIGHT;
  const fullHeight = Math.max(LEAST_HEIGHT, Math.min(PANEL_HEIGHT, left));
  const [panelOpen, setPanelOpen] = useState(false);
  /** Stays true after the first opening: the panel keeps its tab and search. */
  const [panelMounted, setPanelMounted] = useState(false);
  const [takesFocus, setTakesFocus] = useState(false);

  const panelHeight = useSharedValue(0);
  const movingKeyboardHeight = useSharedValue(0);
  /** The panel closes as soon as the keyboard is up. */
  const restoringKeyboard = useSharedValue(false);
  /** The panel's own field has the keyboard, which then stands below the whole panel. */
  const searchFocused = useSharedValue(false);

  useKeyboardHandler(
    {
      onMove: ({ height }) => {
        'worklet';
        movingKeyboardHeight.set(height);
      },
      onInteractive: ({ height }) => {
        'worklet';
        movingKeyboardHeight.set(height);
      },
      onEnd: ({ height }) => {
        'worklet';
        movingKeyboardHeight.set(height);
        if (height <= 0 || !restoringKeyboard.get()) return;
        restoringKeyboard.set(false);
        panelHeight.set(withTiming(0, COLLAPSE));
      },
    },
    [],
  );

  const room = useAnimatedStyle(() => {
    const covered = searchFocused.get() ? 0 : movingKeyboardHeight.get();
    const height = Math.max(0, Math.min(panelHeight.get(), fullHeight) - covered);
    return { height, marginTop: Math.min(MARGIN, height) };
  });

  const open = () => {
    setPanelMounted(true);
    setPanelOpen(true);
    searchFocused.set(false);
    restoringKeyboard.set(false);
    panelHeight.set(withTiming(fullHeight, MOVE));
    // With a hardware keyboard the user can type while picking.
    if (!hasRealKeyboard()) Keyboard.dismiss();
  };
  const close = () => {
    setPanelOpen(false);
    if (searchFocused.get()) Keyboard.dismiss();
    searchFocused.set(false);
    restoringKeyboard.set(false);
    panelHeight.set(withTiming(0, MOVE));
  };
  /** Closes the panel in favour of the keyboard. */
  const closeForKeyboard = () => {
    if (!panelOpen) return;
    setPanelOpen(false);
    searchFocused.set(false);
    restoringKeyboard.set(true);
    panelHeight.set(withDelay(KEYBOARD_PAUSE_MS, withTiming(0, MOVE)));
  };

  useLayoutEffect(
    () => (panelOpen ? takeKeyboardPlace(fullHeight) : undefined),
    [panelOpen, fullHeight],
  );
  useStepBack(panelOpen, close);
  if (panelOpen && !hasPlace) setPanelOpen(false);
  useEffect(() => {
    if (!hasPlace) panelHeight.set(0);
  }, [hasPlace, panelHeight]);

  const giveWay = () => {
    closeForKeyboard();
    field.current?.focus();
  };
  useEscape(panelOpen, giveWay);

  const isInFront = useScreenFocus();
  /** Whether the field lost the focus with its screen or window, and will get it back with them. */
  const isFieldLeft = useRef(false);
  const onFieldBlur = () => {
    // When the browser's window is left, the element stays the focused one.
    isFieldLeft.current = !isInFront || hasFocus(field.current);
  };
  const onFieldFocus = () => {
    if (!isFieldLeft.current) closeForKeyboard();
    isFieldLeft.current = false;
  };

  const toggle = (event: GestureResponderEvent) => {
    if (panelOpen) return giveWay();
    setTakesFocus(isPressedByKeys(event));
    open();
  };

  return {
    panelOpen,
    panelMounted,
    /** Whether the panel takes the focus. In the field the next key would close it. */
    takesFocus: takesFocus && panelOpen,
    fullHeight,
    room,
    close,
    onFieldBlur,
    onFieldFocus,
    toggle,
    setSearchFocused: (isFocused: boolean) => searchFocused.set(isFocused),
    /** Called when the panel's code can't be fetched. */
    giveUp: () => {
      close();
      setPanelMounted(false);
    },
  };
}

export type PanelState = ReturnType<typeof usePanel>;
