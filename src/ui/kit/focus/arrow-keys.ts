import { Platform, type ViewProps } from 'react-native';
import { isRTL } from '@/i18n';

const STEPS: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  ArrowUp: -1,
  ArrowRight: isRTL ? -1 : 1,
  ArrowLeft: isRTL ? 1 : -1,
};

const WALKED = '[role="menuitem"], [role="radio"], [role="tab"]';

const ENDS: Readonly<Record<string, number>> = { Home: 0, End: -1 };

function step(event: KeyboardEvent): void {
  const by = STEPS[event.key];
  const end = ENDS[event.key];
  if (by === undefined && end === undefined) return;
  const group = event.currentTarget as HTMLElement;
  const items = [...group.querySelectorAll<HTMLElement>(WALKED)];
  const at = items.findIndex((item) => item === document.activeElement);
  const next = at < 0 && by === -1 ? -1 : (at + (by ?? 0)) % items.length;
  items.at(end ?? next)?.focus();
  event.preventDefault(); // the list would scroll as well
}

/** In the page the arrow keys walk through what is in such a view: a menu's actions, radio buttons or tabs. */
export const walkedByArrows: ViewProps =
  Platform.OS === 'web' ? ({ onKeyDown: step } as object) : {};
