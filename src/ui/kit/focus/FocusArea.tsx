import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { Platform, type StyleProp, View, type ViewStyle } from 'react-native';
import { SETTLED_MS, takeLostFocus } from './use-focus-place';

const AREA = '[data-area]';
const CONTROL = 'button, a[href], input, [tabindex="0"]';

const isUsable = (control: HTMLElement): boolean =>
  control.isConnected && !control.matches(':disabled, [aria-disabled="true"]');

/** The list's other entries: from the one after this control to the end, then back to the first. */
function neighboursOf(control: HTMLElement, list: HTMLElement): HTMLElement[] {
  const areas = list.querySelectorAll<HTMLElement>(AREA);
  const entries = [...(areas.length > 0 ? areas : list.querySelectorAll<HTMLElement>(CONTROL))];
  const topOf = (entry: HTMLElement) => entry.getBoundingClientRect().top;
  entries.sort((one, other) => topOf(one) - topOf(other)); // a long list's elements aren't in order
  const at = entries.findIndex((entry) => entry.contains(control));
  return at < 0 ? [] : [...entries.slice(at + 1), ...entries.slice(0, at).reverse()];
}

interface FocusAreaProps {
  children: ReactNode;
  /**
   * An entry is removed with its control, and the focus moves to the next entry. Entries are areas
   * or, without any, single controls.
   */
  isList?: boolean;
  /** The id of the text that names the area for screen readers. */
  about?: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * Holds controls that are removed or disabled once pressed. In the page, the focus would be lost
 * with them. The area takes it instead, so that Tab leads to what has replaced them.
 */
export function FocusArea({ children, isList = false, about, style }: FocusAreaProps) {
  const area = useRef<View>(null);
  const control = useRef<HTMLElement>(null);
  const neighbours = useRef<readonly HTMLElement[]>([]);
  const keepFocus = useEffectEvent(() => {
    if (!control.current || isUsable(control.current)) return;
    if (document.activeElement === control.current) return; // disabled, and may be removed later
    const hasGone = !control.current.isConnected;
    const next = hasGone ? neighbours.current.find(isUsable) : undefined;
    control.current = null;
    if (next && document.activeElement === document.body) next.focus();
    else takeLostFocus(area.current);
  });
  useEffect(() => {
    const node = area.current as unknown as HTMLElement | null;
    if (Platform.OS !== 'web' || !node) return undefined;
    const note = ({ target }: FocusEvent) => {
      const focused = target as HTMLElement;
      control.current = focused === node ? null : focused;
      if (isList) neighbours.current = neighboursOf(focused, node);
    };
    node.addEventListener('focusin', note);
    // What leaves with an animation is removed later, without a render of this component.
    let timer: ReturnType<typeof setTimeout> | undefined;
    const changes = new MutationObserver(() => {
      clearTimeout(timer);
      if (control.current) timer = setTimeout(keepFocus, SETTLED_MS);
    });
    changes.observe(node, { childList: true, subtree: true });
    return () => {
      clearTimeout(timer);
      changes.disconnect();
      node.removeEventListener('focusin', note);
    };
  }, [isList]);
  useEffect(() => keepFocus());
  return (
    <View
      ref={area}
      tabIndex={-1}
      {...(about && { role: 'group', 'aria-labelledby': about })}
      {...MARKED}
      style={style}
    >
      {children}
    </View>
  );
}

const MARKED: object = { dataSet: { area: '' } };
