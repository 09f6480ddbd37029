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

/**
 * Tab leads past the others of a group, which are of this kind. They are left out for this one key: the group may change
 * at any time.
 */
export function leaveGroup(group: HTMLElement, kind = GROUPED): void {
  if (!document.activeElement?.matches(kind)) return;
  const others = [...group.querySelectorAll<HTMLElement>(kind)].filter(
    (item) => item !== document.activeElement && item.tabIndex === 0,
  );
  for (const item of others) item.tabIndex = -1;
  setTimeout(() => {
    for (const item of others) item.tabIndex = 0;
  });
}

let isChoosing = false;

/** Whether what is being chosen was reached by an arrow key: the focus has to stay there, others may lie beyond. */
export const isChosenByArrow = (): boolean => isChoosing;

function choose(item: HTMLElement): void {
  if (!item.matches('[role="radio"]')) return;
  isChoosing = true;
  item.click();
  isChoosing = false;
}

function step(event: KeyboardEvent, chooses = false): void {
  const group = event.currentTarget as HTMLElement;
  if (event.key === 'Tab') return leaveGroup(group);
  const by = STEPS[event.key];
  const end = ENDS[event.key];
  if (by === undefined && end === undefined) return;
  // A group within has done it, or the key moves through what is being written.
  if (event.defaultPrevented || (event.target as HTMLElement).matches('input, textarea')) return;
  const items = [...group.querySelectorAll<HTMLElement>(WALKED)];
  const at = items.findIndex((item) => item === document.activeElement);
  const next = at < 0 && by === -1 ? -1 : (at + (by ?? 0)) % items.length;
  event.preventDefault(); // the list would scroll as well
  const item = items.at(end ?? next);
  item?.focus();
  if (item && chooses) choose(item);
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
  Platform.OS === 'web'
    ? ({ onKeyDown: (event: KeyboardEvent) => step(event), onFocus: enter } as object)
    : {};

/**
 * For radio buttons of a form: an arrow chooses what it leads to, as in every other group of them. Where a choice does
 * something by itself, as saving it or closing its sheet, the arrows only lead there.
 */
export const chosenByArrows: ViewProps =
  Platform.OS === 'web'
    ? ({ onKeyDown: (event: KeyboardEvent) => step(event, true), onFocus: enter } as object)
    : {};
