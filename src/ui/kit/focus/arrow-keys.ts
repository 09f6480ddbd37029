import { Platform, type ViewProps } from 'react-native';
import { isRTL } from '@/i18n';

const STEPS: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  ArrowUp: -1,
  ArrowRight: isRTL ? -1 : 1,
  ArrowLeft: isRTL ? 1 : -1,
};

const GROUPED = ':is([role="radio"], [role="tab"])';
const CHOSEN = '[role="radio"][aria-checked="true"], [role="tab"][aria-selected="true"]';
const WALKED = `[role="menuitem"], ${GROUPED}`;

const ENDS: Readonly<Record<string, number>> = { Home: 0, End: -1 };

/** Tab leads past the others of a group. They are left out for this one key: the group may change at any time. */
function leave(group: HTMLElement): void {
  if (!document.activeElement?.matches(GROUPED)) return;
  const others = [...group.querySelectorAll<HTMLElement>(GROUPED)].filter(
    (item) => item !== document.activeElement && item.tabIndex === 0,
  );
  for (const item of others) item.tabIndex = -1;
  setTimeout(() => {
    for (const item of others) item.tabIndex = 0;
  });
}

function step(event: KeyboardEvent): void {
  const group = event.currentTarget as HTMLElement;
  if (event.key === 'Tab') return leave(group);
  const by = STEPS[event.key];
  const end = ENDS[event.key];
  if (by === undefined && end === undefined) return;
  // A group within has done it, or the key moves through what is being written.
  if (event.defaultPrevented || (event.target as HTMLElement).matches('input, textarea')) return;
  const items = [...group.querySelectorAll<HTMLElement>(WALKED)];
  const at = items.findIndex((item) => item === document.activeElement);
  const next = at < 0 && by === -1 ? -1 : (at + (by ?? 0)) % items.length;
  items.at(end ?? next)?.focus();
  event.preventDefault(); // the list would scroll as well
}

/** Whoever comes to a group by Tab comes to what is chosen in it. */
function enter({ currentTarget, relatedTarget, target }: FocusEvent): void {
  const group = currentTarget as HTMLElement;
  const isByTab =
    relatedTarget !== null &&
    !group.contains(relatedTarget as Node) &&
    (target as HTMLElement).matches(`${GROUPED}:focus-visible`);
  if (isByTab) group.querySelector<HTMLElement>(CHOSEN)?.focus();
}

/**
 * In the page the arrow keys walk through what is in such a view: a menu's actions, radio buttons or tabs. Of the last
 * two, Tab stops at one.
 */
export const walkedByArrows: ViewProps =
  Platform.OS === 'web' ? ({ onKeyDown: step, onFocus: enter } as object) : {};
