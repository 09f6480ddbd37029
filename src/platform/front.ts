/** A screen through which the one below it still shows: phones keep that one out of reach, a page doesn't. */

export interface FrontOptions {
  /** Gets the keys that nothing above the screen has taken; true when it has used one. */
  onKey: (key: string) => boolean;
}

const isElement = (node: unknown): node is HTMLElement => node instanceof HTMLElement;

/** A menu or a sheet stands above it. Its keys are its own, also while nothing in it has the focus. */
const isCovered = (view: HTMLElement) =>
  [...document.querySelectorAll('[aria-modal="true"]')].some(
    (window) => !window.contains(view) && !view.contains(window),
  );

/**
 * Gives the screen around an element the focus, and takes all that it covers out of reach, until the function that
 * is given is called: then the focus returns to where it was.
 */
export function comeToFront(view: unknown, { onKey }: FrontOptions): () => void {
  if (!isElement(view)) return () => undefined;
  const before = document.activeElement;
  const covered: HTMLElement[] = [];
  for (let own: HTMLElement | null = view; own; own = own.parentElement) {
    for (const other of own.parentElement?.children ?? []) {
      // The router marks the screens that are not in front.
      if (other !== own && isElement(other) && other.ariaHidden === 'true' && !other.inert) {
        other.inert = true;
        covered.push(other);
      }
    }
  }
  view.tabIndex = -1;
  view.focus({ preventScroll: true });

  const press = (event: KeyboardEvent) => {
    const { activeElement } = document;
    const isNowhere = !activeElement || activeElement === document.body;
    const isOurs = isNowhere ? !isCovered(view) : view.contains(activeElement);
    if (!isOurs || event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return;
    if (onKey(event.key)) event.preventDefault();
  };
  document.addEventListener('keydown', press);
  return () => {
    document.removeEventListener('keydown', press);
    for (const screen of covered) screen.inert = false;
    if (isElement(before) && before.isConnected) before.focus({ preventScroll: true });
  };
}
