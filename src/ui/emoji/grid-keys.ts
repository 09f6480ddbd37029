import { Platform, type ViewProps } from 'react-native';
import { leaveGroup } from '../kit';

const MOVES: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

const CELL = '[role="button"], button';

const middleOf = (element: Element): [x: number, y: number] => {
  const { left, top, width, height } = element.getBoundingClientRect();
  return [left + width / 2, top + height / 2];
};

/** Moves the focus to the nearest cell in the arrow's direction, and prefers one straight ahead. */
function step(event: KeyboardEvent): void {
  const grid = event.currentTarget as HTMLElement;
  if (event.key === 'Tab') return leaveGroup(grid, CELL);
  const move = MOVES[event.key];
  const from = document.activeElement;
  if (!move || from?.role !== 'button') return;
  const [x, y] = middleOf(from);
  let nearest: HTMLElement | undefined;
  let shortest = Infinity;
  for (const cell of grid.querySelectorAll<HTMLElement>(CELL)) {
    const [cellX, cellY] = middleOf(cell);
    const ahead = (cellX - x) * move[0] + (cellY - y) * move[1];
    const aside = Math.abs((cellX - x) * move[1]) + Math.abs((cellY - y) * move[0]);
    const way = ahead + 10 * aside;
    if (ahead > 1 && way < shortest) [nearest, shortest] = [cell, way];
  }
  nearest?.focus();
  event.preventDefault(); // the list would scroll as well
}

/** In the page the arrow keys walk through the buttons of a grid, and Tab stops at one of them. */
export const gridByArrows: ViewProps = Platform.OS === 'web' ? ({ onKeyDown: step } as object) : {};
