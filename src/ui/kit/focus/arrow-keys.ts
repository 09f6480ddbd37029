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
 * Lets Tab leave a group: its other items can't take the focus during this one key press. Not for
 * longer, since the group may change at any time.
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

/** Whether an arrow key is making the choice. The focus must stay, so that the user can go on. */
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
  // An inner group has handled the key, or it moves the caret in a text field.
  if (event.defaultPrevented || (event.target as HTMLElement).matches('input, textarea')) return;
  const items = [...group.querySelectorAll<HTMLElement>(WALKED)];
  const at = items.findIndex((item) => item === document.activeElement);
  const next = at < 0 && by === -1 ? -1 : (at + (by ?? 0)) % items.length;
  event.preventDefault(); // else the list scrolls too
  const item = items.at(end ?? next);
  item?.focus();
  if (item && chooses) choose(item);
}

/** Tab into a group leads to its chosen item. */
function enter({ currentTarget, relatedTarget, target }: FocusEvent): void {
  const group = currentTarget as HTMLElement;
  const isByTab =
    relatedTarget !== null &&
    !group.contains(relatedTarget as Node) &&
    (target as HTMLElement).matches(`${GROUPED}:focus-visible`);
  if (isByTab) group.querySelector<HTMLElement>(CHOSEN)?.focus();
}

/**
 * In the page, arrow keys move through the items of such a view: a menu's actions, radio buttons or
 * tabs. Tab stops at only one radio button or tab of a group.
 */
export const walkedByArrows: ViewProps =
  Platform.OS === 'web'
    ? ({ onKeyDown: (event: KeyboardEvent) => step(event), onFocus: enter } as object)
    : {};

/**
 * For radio buttons in a form: an arrow key also chooses the item that it moves to. Where choosing
 * acts at once, such as by saving or closing a sheet, use `walkedByArrows`.
 */
export const chosenByArrows: ViewProps =
  Platform.OS === 'web'
    ? ({ onKeyDown: (event: KeyboardEvent) => step(event, true), onFocus: enter } as object)
    : {};
