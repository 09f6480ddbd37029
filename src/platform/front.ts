/** For transparent screens: a page must block the screen below, which phones do by themselves. */

export interface FrontOptions {
  /** Gets keys that nothing above the screen has handled. Returns true if it handles one. */
  onKey: (key: string) => boolean;
}

const isElement = (node: unknown): node is HTMLElement => node instanceof HTMLElement;

/** Whether a menu or a sheet is open above the view. It gets the keys even without the focus. */
const isCovered = (view: HTMLElement) =>
  [...document.querySelectorAll('[aria-modal="true"]')].some(
    (window) => !window.contains(view) && !view.contains(window),
  );

/**
 * Focuses the screen around an element and makes the screens below it inert, until the returned
 * function is called.
 */
export function comeToFront(view: unknown, { onKey }: FrontOptions): () => void {
  if (!isElement(view)) return () => undefined;
  const before = document.activeElement;
  const covered: HTMLElement[] = [];
  for (let own: HTMLElement | null = view; own; own = own.parentElement) {
    for (const other of own.parentElement?.children ?? []) {
      // The router marks covered screens with `aria-hidden`.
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
