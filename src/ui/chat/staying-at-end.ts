/** After this time without movement, the list has finished following new rows. */
const FOLLOWED_MS = 150;

export interface EndOfList {
  /** Measures again: rows may have been added without scrolling. */
  isAtEnd: () => boolean;
  scrollToEnd: () => void;
  /** Called when the list is at its end, or can't get closer. */
  settled: () => void;
  /** Whether more rows will follow after the last one. */
  hasMore: () => boolean;
}

/**
 * Keeps a list at its newest message until the user scrolls. The list follows new rows by itself,
 * but stops short when rows change places or come late.
 */
export function createStayingAtEnd(list: EndOfList) {
  let isStaying = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** `mayMove`: false after `scrollToEnd`. If that moved nothing, the list can't get closer. */
  function stay(mayMove = true): void {
    clearTimeout(timer);
    isStaying = true;
    timer = setTimeout(() => {
      if (list.isAtEnd() || !mayMove) {
        isStaying = list.hasMore();
        list.settled();
        return;
      }
      list.scrollToEnd();
      stay(false);
    }, FOLLOWED_MS);
  }

  return {
    isStaying: () => isStaying,
    stay: () => stay(),
    leave(): void {
      clearTimeout(timer);
      isStaying = false;
    },
  };
}
