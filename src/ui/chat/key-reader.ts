import type { Viewport } from './viewport';

/** The button at the foot of a bubble, which says the message and opens its menu. */
const MESSAGE = '[data-bubble] > button:last-child';
const GAP = 8;
/** What stays in view when a screenful is turned. */
const KEPT = 0.15;
/** For a list that goes on moving. */
const PATIENCE_FRAMES = 120;
/** Rows that have just come into view are measured, and move the list once more. */
const STILL_FRAMES = 4;
/** For a window that is about to close. */
const RETRY_MS = 100;
const MOST_TRIES = 20;
/** Behind the last control the window begins anew, with the header. */
const GOES_ROUND = /^(Tab|Shift|Alt|Control|Meta)$/;

/** By a menu or a dialog. */
const isCovered = () => !!document.querySelector('[aria-modal="true"]');
const isActive = (element: Element) => !element.closest('[aria-hidden="true"], [inert]');
const placeOf = (message: HTMLElement) => message.parentElement!.getBoundingClientRect();

function scrollerAround(element: Element): HTMLElement | null {
  let around = element.parentElement;
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) {
    around = around.parentElement;
  }
  return around;
}

/** Walks through the messages of a chat by keys. It knows them by their elements, wherever the list puts these. */
export function createKeyReader(viewport: Viewport) {
  let frame: HTMLElement | undefined;
  /** What had the focus last among the messages, and how far down it stood. */
  let held: { element: HTMLElement; top: number } | undefined;
  /** While Tab moves the focus: to the first or the last message in view, and where the list stood before. */
  let tabbed: { to: 0 | -1; scrollTop: number } | undefined;

  /** Those that are drawn, from the top; the list keeps its elements in another order for a moment. */
  const messages = () =>
    [...(frame?.querySelectorAll<HTMLElement>(MESSAGE) ?? [])]
      .filter(isActive)
      .sort((one, other) => placeOf(one).top - placeOf(other).top);

  const scroller = () => {
    const [first] = messages();
    return first && scrollerAround(first);
  };

  /** Where messages are seen: something may lie over the list's top. */
  const sight = () => {
    const area = scroller()?.getBoundingClientRect();
    if (!area) return undefined;
    const top = area.top + viewport.covered();
    return { top, bottom: area.bottom, height: area.bottom - top };
  };

  function inView(): HTMLElement[] {
    const area = sight();
    if (!area) return [];
    const seen = messages().filter((one) => {
      const { top, bottom } = placeOf(one);
      return bottom > area.top && top < area.bottom;
    });
    const whole = seen.filter((one) => {
      const { top, bottom } = placeOf(one);
      return top >= area.top && bottom <= area.bottom;
    });
    return whole.length > 0 ? whole : seen;
  }

  const nearest = (top: number): HTMLElement | undefined => {
    const distance = (one: HTMLElement) => Math.abs(placeOf(one).top - top);
    return inView().sort((one, other) => distance(one) - distance(other))[0];
  };

  const focus = (message: HTMLElement | undefined) => message?.focus({ preventScroll: true });

  /** The first unread message, else the one that the chat was opened at: the last, as a rule. */
  function startingPlace(): HTMLElement | undefined {
    const unread = [...(frame?.querySelectorAll('[data-unread]') ?? [])].find(isActive);
    const seen = inView();
    if (!unread) return seen.at(viewport.isAtEnd() ? -1 : 0);
    const { bottom } = unread.getBoundingClientRect();
    return seen.find((one) => placeOf(one).top >= bottom - 1);
  }

  /** Moves the list as a hand would. */
  function scroll(by: (area: HTMLElement) => number): void {
    const area = scroller();
    if (!area) return;
    viewport.beginDrag();
    area.scrollTop += by(area);
    viewport.endDrag();
  }

  /** Once the list stands where it should, and what has come into view is drawn. */
  function whenStill(act: () => void, isThere = () => true): void {
    let before = NaN;
    let still = 0;
    let left = PATIENCE_FRAMES;
    const look = () => {
      const now = scroller()?.scrollTop ?? NaN;
      left -= 1;
      still = now === before ? still + 1 : 0;
      if ((still >= STILL_FRAMES && isThere()) || left === 0) act();
      else requestAnimationFrame(look);
      before = now;
    };
    requestAnimationFrame(look);
  }

  /** False at the end of what is drawn, and within a message that is taller than the screen. */
  function step(from: HTMLElement, way: 1 | -1): boolean {
    const all = messages();
    const at = all.findIndex((one) => one.parentElement!.contains(from));
    const area = sight();
    const next = at < 0 ? nearest(from.getBoundingClientRect().top) : all[at + way];
    if (!area || !next) return false;
    const current = at < 0 ? undefined : placeOf(all[at]!);
    const goesOn =
      way > 0 ? current && current.bottom > area.bottom : current && current.top < area.top;
    if (goesOn && current!.height > area.height) return false;
    focus(next);
    const { top, bottom } = placeOf(next);
    const above = top - area.top - GAP;
    const below = bottom - area.bottom + GAP;
    if (above < 0) scroll(() => above);
    else if (below > 0) scroll(() => Math.min(below, above));
    return true;
  }

  function turnPage(way: 1 | -1): void {
    const isReading = !!held && held.element === document.activeElement;
    scroll((area) => way * (1 - KEPT) * area.clientHeight);
    if (isReading) whenStill(() => focus(inView()[0]));
  }

  /** At the last message, once the list has come there. */
  const readEnd = (isWanted = () => true) =>
    whenStill(() => {
      // A list that comes to rest slowly may still hide a part of it.
      if (isWanted()) focus((viewport.isAtEnd() ? messages() : inView()).at(-1));
    }, viewport.isAtEnd);

  /** False where the browser is to deal with the key. */
  function press(key: string, from: HTMLElement): boolean {
    if (key === 'PageDown' || key === 'PageUp') {
      turnPage(key === 'PageDown' ? 1 : -1);
      return true;
    }
    // Options of a poll and the like have their own use for the rest.
    if (!scroller()?.contains(from) || from.closest('[role="radiogroup"], input, textarea'))
      return false;
    if (key === 'ArrowDown') return step(from, 1);
    if (key === 'ArrowUp') return step(from, -1);
    if (key === 'End') {
      void viewport.latest();
      readEnd();
      return true;
    }
    if (key !== 'Home') return false;
    scroll((area) => -area.scrollTop);
    whenStill(() => focus(inView()[0]));
    return true;
  }

  /** Tab goes through what a message offers and then on to the composer, or back to the header: arrows lead to the others. */
  function skipOthers(from: HTMLElement): void {
    const others = messages().filter((one) => !one.parentElement!.contains(from));
    if (!scroller()?.contains(from) || others.length === 0) return;
    let row = from;
    while (!others.some((one) => row.parentElement!.contains(one))) row = row.parentElement!;
    const rows = [...row.parentElement!.children].filter(
      (one) => one !== row && !one.hasAttribute('inert'),
    );
    rows.forEach((one) => one.setAttribute('inert', ''));
    setTimeout(() => rows.forEach((one) => one.removeAttribute('inert')));
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (!frame || event.defaultPrevented || !viewport.isInFront() || isCovered()) return;
    if (document.activeElement === document.body && !GOES_ROUND.test(event.key)) focus(lastPlace());
    const from = document.activeElement as HTMLElement;
    if (!frame.contains(from)) return;
    if (event.key === 'Tab') {
      tabbed = { to: event.shiftKey ? -1 : 0, scrollTop: scroller()?.scrollTop ?? 0 };
      setTimeout(() => (tabbed = undefined));
      skipOthers(from);
    }
    const isPlain = !event.altKey && !event.ctrlKey && !event.metaKey && !event.shiftKey;
    if (isPlain && press(event.key, from)) event.preventDefault();
  }

  /** The list draws more than is seen, in any order: whoever comes to it by Tab comes to where they were. */
  function onFocusIn(event: FocusEvent): void {
    const element = event.target as HTMLElement;
    const area = scroller();
    if (!area?.contains(element)) return;
    if (tabbed && !area.contains(event.relatedTarget as Node | null)) {
      area.scrollTop = tabbed.scrollTop; // the browser has scrolled to what it chose
      const seen = inView();
      const place = seen.find((one) => one === held?.element) ?? seen.at(tabbed.to);
      tabbed = undefined;
      if (place && place !== element) return focus(place);
    }
    held = { element, top: element.getBoundingClientRect().top };
  }

  /** The message that a jump has led to. */
  function litMessage(): HTMLElement | undefined {
    const lit = [...(frame?.querySelectorAll('[data-lit]') ?? [])].find(isActive);
    return lit && messages().find((one) => lit.parentElement!.contains(one));
  }

  /** Where somebody reads on whose focus has gone with the message that had it. */
  const lastPlace = () => {
    if (!held) return startingPlace();
    return held.element.isConnected ? held.element : nearest(held.top);
  };

  /** In a new chat, and when the message that had the focus has gone. */
  function keepPlace(tries = MOST_TRIES): void {
    const { activeElement } = document;
    const isNowhere = !activeElement || activeElement === document.body;
    const isAtTitle = activeElement?.tagName === 'H1' && frame?.contains(activeElement);
    if (held?.element.isConnected || !viewport.isInFront()) return;
    if (isCovered()) {
      if (tries > 0) setTimeout(() => keepPlace(tries - 1), RETRY_MS);
    } else if (isNowhere || isAtTitle) focus(lastPlace());
  }

  return {
    /** Whoever pressed the way down, and isn't writing, reads on at the end: the button has gone with its focus. */
    readEnd(): void {
      readEnd(() => {
        const { activeElement } = document;
        return activeElement === document.body || !!scroller()?.contains(activeElement);
      });
    },

    /** Reads on where one was, when what had the focus has gone with a press. */
    readOn(): void {
      const isLost = () => document.activeElement === document.body;
      whenStill(() => isLost() && focus(lastPlace()), isLost);
    },

    /** Reads on where a jump has led, once the window that it was chosen in has gone. */
    readLit(): void {
      let left = PATIENCE_FRAMES;
      let found = litMessage();
      const look = () => {
        found ??= litMessage();
        left -= 1;
        if (found?.isConnected && !isCovered()) focus(found);
        else if (left > 0) requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    },

    attach(root: HTMLElement): () => void {
      frame = root;
      document.addEventListener('keydown', onKeyDown);
      root.addEventListener('focusin', onFocusIn);
      return () => {
        document.removeEventListener('keydown', onKeyDown);
        root.removeEventListener('focusin', onFocusIn);
      };
    },

    keepPlace,
  };
}
