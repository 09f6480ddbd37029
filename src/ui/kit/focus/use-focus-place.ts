import { useEffect, useRef } from 'react';
import { Platform, type View } from 'react-native';
import { useScreenFocus } from '../screen/use-screen-focus';

/** By then a screen that came back is drawn, and one that takes the focus by itself has done so. */
export const SETTLED_MS = 60;
/** How often a screen is looked at whose title is still on its way. */
const LOOK_MS = 200;

interface Place {
  element: HTMLElement;
  /** A list may give an element to another row; rows with an id are found by it. */
  id: string;
}

function focusOn(element: HTMLElement, options?: FocusOptions): void {
  if (element.tabIndex < 0) {
    element.tabIndex = -1; // a title takes the focus, but no key leads there
    element.style.outline = 'none';
  }
  element.focus(options);
}

/** Phones leave the focus of their screen readers where it is. */
export const focusInPage = (view: View | null): void => {
  if (Platform.OS === 'web' && view) focusOn(view as unknown as HTMLElement);
};

/** For what takes the place of the thing that had the focus, and lost it by going. */
export const takeLostFocus = (view: View | null): void => {
  if (Platform.OS === 'web' && document.activeElement === document.body) focusInPage(view);
};

/** Nothing has the focus, or what has it is on its way out with its screen: tabs fade into each other. */
function isFocusLost(screen: HTMLElement): boolean {
  const focused = document.activeElement;
  const around = focused?.closest('main');
  return focused === document.body || (!!around && around !== screen);
}

/**
 * In the page the focus is lost with the screen that had it. A screen that comes to the front takes it to where it
 * was, or to its title. Phones do this by themselves.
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
    const note = ({ target }: FocusEvent) => {
      const focused = target as HTMLElement;
      last.current = { element: focused, id: focused.id };
      clearTimeout(timer); // what is lost from now on isn't the screen's to find
    };
    node.addEventListener('focusin', note);
    return () => {
      clearTimeout(timer);
      node.removeEventListener('focusin', note);
    };
  }, [isInFront]);
  return screen;
}
