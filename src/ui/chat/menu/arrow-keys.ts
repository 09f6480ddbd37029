import { Platform, type ViewProps } from 'react-native';

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

function step(event: KeyboardEvent): void {
  const by = STEPS[event.key];
  if (by === undefined) return;
  const menu = event.currentTarget as HTMLElement;
  const items = [...menu.querySelectorAll<HTMLElement>('[role="menuitem"]')];
  const at = items.findIndex((item) => item === document.activeElement);
  const next = at < 0 && by < 0 ? -1 : (at + by) % items.length;
  items.at(next)?.focus();
  event.preventDefault(); // the list would scroll as well
}

/** In the page the arrow keys walk through the actions of the menu inside such a view. */
export const walkedByArrows: ViewProps =
  Platform.OS === 'web' ? ({ onKeyDown: step } as object) : {};
