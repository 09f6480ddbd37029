/** A list that stands still for so long has followed its new rows as far as it will. */
const FOLLOWED_MS = 150;

export interface EndOfList {
  /** Measured anew: rows may have come without any scrolling. */
  isAtEnd: () => boolean;
  scrollToEnd: () => void;
  /** It stands at the end, or as near as it will come. */
  settled: () => void;
  /** Messages exist after the last row: there will be more to follow. */
  hasMore: () => boolean;
}

/**
 * Keeps a list at its newest message, whatever joins, until the reader moves it. A list follows new rows by itself, but
 * not all the way when rows change places or come late.
 */
export function createStayingAtEnd(list: EndOfList) {
  let isStaying = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** `mayMove`: until the last help has moved nothing. */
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
