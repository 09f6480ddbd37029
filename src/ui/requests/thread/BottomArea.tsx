import { type ReactNode, useEffect, useRef } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { focusInPage } from '../../kit';

const isUsable = (control: HTMLElement): boolean =>
  control.isConnected && !control.matches(':disabled, [aria-disabled="true"]');

/**
 * Holds what changes as a request goes on. In the page the focus is lost with a control that goes or rests; it then
 * stays with the area, so that the next key leads to what has come instead.
 */
export function BottomArea({ children }: { children: ReactNode }) {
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
    control.current = null;
    if (document.activeElement === document.body) focusInPage(area.current);
  });
  return (
    <View ref={area} tabIndex={-1} style={styles.area}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ area: { outlineWidth: 0 } });
