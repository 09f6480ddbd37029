import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Modal, type ModalProps, Platform, type View } from 'react-native';
import { closeByBackButton } from '@/platform/back-button';
import { useWindowFocus } from '../screen/interruption';

interface WindowProps extends Pick<ModalProps, 'animationType' | 'children' | 'transparent'> {
  /** What screen readers call it. */
  label?: string;
  /** False once it is on its way out. */
  isOpen: boolean;
  /** Passed on to the native window; by default the same as `isOpen`. */
  visible?: boolean;
  /** The back button, or Escape. */
  onRequestClose: () => void;
}

/**
 * A native window, which lies above all screens. It hides while another screen is in front, for
 * example a call, and shows again afterwards. Phones unmount its content meanwhile, so keep the
 * state of a form in the component that renders the window.
 */
export function Window({ label, isOpen, visible = isOpen, onRequestClose, ...rest }: WindowProps) {
  const isFree = useWindowFocus();
  const [wasCovered, setWasCovered] = useState(false);
  // A window that closes as it opens a screen still plays its exit; a hidden one stays hidden.
  const isCovered = !isFree && (isOpen || wasCovered);
  if (isCovered !== wasCovered) setWasCovered(isCovered);

  const close = useEffectEvent(onRequestClose);
  const isInFront = useEffectEvent(() => !isCovered);
  useEffect(() => {
    if (!isOpen) return undefined;
    return closeByBackButton({ close: () => close(), isInFront: () => isInFront() });
  }, [isOpen]);
  return (
    <Modal
      {...rest}
      ref={useHiding(isCovered)}
      statusBarTranslucent
      navigationBarTranslucent
      visible={visible && (Platform.OS === 'web' || !isCovered)}
      onRequestClose={() => {
        if (!isCovered) onRequestClose();
      }}
      accessibilityLabel={label}
    />
  );
}

/** Hides the window in the page without unmounting it, and restores the focus afterwards. */
function useHiding(isHidden: boolean) {
  const window = useRef<View>(null);
  const focused = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const node = window.current as unknown as HTMLElement | null;
    if (Platform.OS !== 'web' || !node) return;
    const frame = node.closest<HTMLElement>('body > *')!;
    if (isHidden) {
      const { activeElement } = document;
      focused.current = frame.contains(activeElement) ? (activeElement as HTMLElement) : null;
    }
    frame.hidden = isHidden;
    node.ariaModal = String(!isHidden);
    if (!isHidden) focused.current?.focus({ preventScroll: true });
  }, [isHidden]);
  return window;
}
