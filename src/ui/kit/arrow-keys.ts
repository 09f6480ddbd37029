import { Platform, type ViewProps } from 'react-native';
import { isRTL } from '@/i18n';

const STEPS: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  ArrowUp: -1,
  ArrowRight: isRTL ? -1 : 1,
  ArrowLeft: isRTL ? 1 : -1,
};

const WALKED = '[role="menuitem"], [role="radio"], [role="tab"]';

function step(event: KeyboardEvent): void {
  const by = STEPS[event.key];
  if (by === undefined) return;
  const group = event.currentTarget as HTMLElement;
  const items = [...group.querySelectorAll<HTMLElement>(WALKED)];
  const at = items.findIndex((item) => item === document.activeElement);
  const next = at < 0 && by < 0 ? -1 : (at + by) % items.length;
  items.at(next)?.focus();
  event.preventDefault(); // the list would scroll as well
}

/** In the page the arrow keys walk through what is in such a view: a menu's actions, radio buttons or tabs. */
export const walkedByArrows: ViewProps =
  Platform.OS === 'web' ? ({ onKeyDown: step } as object) : {};
