import { type ReactNode, useEffect, useRef } from 'react';
import { Platform, type StyleProp, View, type ViewStyle } from 'react-native';
import { takeLostFocus } from './use-focus-place';

const isUsable = (control: HTMLElement): boolean =>
  control.isConnected && !control.matches(':disabled, [aria-disabled="true"]');

interface FocusAreaProps {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * Holds controls that go, or rest, once they were pressed. In the page the focus is lost with them; it then stays with
 * the area, so that the next key leads to what has come instead.
 */
export function FocusArea({ children, style }: FocusAreaProps) {
  const area = useRef<View>(null);
  const control = useRef<HTMLElement>(null);
  useEffect(() => {
    const node = area.current as unknown as HTMLElement | null;
    if (Platform.OS !== 'web' || !node) return undefined;
    const note = ({ target }: FocusEvent) => {
      control.current = target === node ? null : (target as HTMLElement);
    };
    node.addEventListener('focusin', note);
    return () => node.removeEventListener('focusin', note);
  }, []);
  useEffect(() => {
    if (!control.current || isUsable(control.current)) return;
    if (document.activeElement === control.current) return; // it rests with the focus, and may go later
    control.current = null;
    takeLostFocus(area.current);
  });
  return (
    <View ref={area} tabIndex={-1} style={style}>
      {children}
    </View>
  );
}
