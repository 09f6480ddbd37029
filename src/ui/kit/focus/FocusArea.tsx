import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { Platform, type StyleProp, View, type ViewStyle } from 'react-native';
import { SETTLED_MS, takeLostFocus } from './use-focus-place';

const AREA = '[data-area]';
const CONTROL = 'button, a[href], input, [tabindex="0"]';

const isUsable = (control: HTMLElement): boolean =>
  control.isConnected && !control.matches(':disabled, [aria-disabled="true"]');

/** What stands in a list beside the entry with this control: from the next one to the end, then back to the first. */
function neighboursOf(control: HTMLElement, list: HTMLElement): HTMLElement[] {
  const areas = list.querySelectorAll<HTMLElement>(AREA);
  const entries = [...(areas.length > 0 ? areas : list.querySelectorAll<HTMLElement>(CONTROL))];
  const topOf = (entry: HTMLElement) => entry.getBoundingClientRect().top;
  entries.sort((one, other) => topOf(one) - topOf(other)); // a long list keeps them in another order
  const at = entries.findIndex((entry) => entry.contains(control));
  return at < 0 ? [] : [...entries.slice(at + 1), ...entries.slice(0, at).reverse()];
}

interface FocusAreaProps {
  children: ReactNode;
  /** An entry goes with its control, and the focus goes on to the next. Entries are areas, or else single controls. */
  isList?: boolean;
  /** The id of the words that it is about: whoever comes to it hears them. */
  about?: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * Holds controls that go, or rest, once they were pressed. In the page the focus is lost with them; it then stays with
 * the area, so that the next key leads to what has come instead.
 */
export function FocusArea({ children, isList = false, about, style }: FocusAreaProps) {
  const area = useRef<View>(null);
  const control = useRef<HTMLElement>(null);
  const neighbours = useRef<readonly HTMLElement[]>([]);
  const keepFocus = useEffectEvent(() => {
    if (!control.current || isUsable(control.current)) return;
    if (document.activeElement === control.current) return; // it rests with the focus, and may go later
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
    // What goes with a movement goes when nothing else is drawn here.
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
