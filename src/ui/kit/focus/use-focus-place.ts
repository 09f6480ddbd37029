import { useEffect, useRef } from 'react';
import { Platform, type View } from 'react-native';
import { useScreenFocus } from '../screen/use-screen-focus';

/** After this time, a screen that came back is drawn, and `autoFocus` has worked. */
export const SETTLED_MS = 60;
/** How often to look for the title of a screen that is still loading. */
const LOOK_MS = 200;

interface Place {
  element: HTMLElement;
  /** A list may reuse the element for another row, so rows with an id are found by that. */
  id: string;
}

function focusOn(element: HTMLElement, options?: FocusOptions): void {
  if (element.tabIndex < 0) {
    element.tabIndex = -1; // lets a title take the focus, but not by Tab
    element.style.outline = 'none';
  }
  element.focus(options);
}

/** Phones keep the focus of their screen readers by themselves. */
export const focusInPage = (view: View | null): void => {
  if (Platform.OS === 'web' && view) focusOn(view as unknown as HTMLElement);
};

/** For what replaces the focused element, which lost the focus when it was removed. */
export const takeLostFocus = (view: View | null): void => {
  if (Platform.OS === 'web' && document.activeElement === document.body) focusInPage(view);
};

/** Whether nothing has the focus, or only a screen that is leaving: tabs fade into each other. */
function isFocusLost(screen: HTMLElement): boolean {
  const focused = document.activeElement;
  const around = focused?.closest('main');
  return focused === document.body || (!!around && around !== screen);
}

/**
 * In the page, the focus is lost with the screen that had it. A screen that comes to the front puts
 * it back where it was, or on its title. Phones do this by themselves.
 */
export function useFocusPlace() {
  const screen = useRef<View>(null);
  const last = useRef<Place>(null);
  const isInFront = useScreenFocus();
  useEffect(() => {
    const node = screen.current as unknown as HTMLElement | null;
    if (Platform.OS !== 'web' || !isInFront || !node) return undefined;
    const takePlace = () => {
      if (!isFocusLost(node)) return;
      const { id, element } = last.current ?? {};
      const place = (id && document.getElementById(id)) || element;
      const next = place?.isConnected ? place : node.querySelector<HTMLElement>('h1');
      if (next) focusOn(next, { preventScroll: true });
      else timer = setTimeout(takePlace, LOOK_MS);
    };
    let timer = setTimeout(takePlace, SETTLED_MS);
    const note = (focused: Element) => {
      last.current = { element: focused as HTMLElement, id: focused.id };
    };
    const hear = ({ target }: FocusEvent) => {
      note(target as Element);
      clearTimeout(timer); // the screen has its focus
    };
    const first = document.activeElement;
    if (first && node.contains(first)) note(first); // a field with `autoFocus`
    node.addEventListener('focusin', hear);
    return () => {
      clearTimeout(timer);
      node.removeEventListener('focusin', hear);
    };
  }, [isInFront]);
  return screen;
}
