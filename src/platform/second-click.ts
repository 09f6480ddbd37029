const DOUBLE_CLICK_MS = 500;

/** For when a window goes: the second of two clicks was meant for it, and not for what lies there by now. */
export function dropSecondClick(): void {
  const drop = (event: MouseEvent) => {
    if (event.detail < 2) return;
    event.preventDefault();
    event.stopPropagation();
  };
  addEventListener('click', drop, true);
  setTimeout(() => removeEventListener('click', drop, true), DOUBLE_CLICK_MS);
}
