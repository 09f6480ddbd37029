import type { Viewport } from './viewport';

/** The last button of a bubble: its label reads the message out, a press opens the menu. */
const MESSAGE = '[data-bubble] > button:last-child';
const GAP = 8;
/** Share of the screen that stays in view after Page Up or Page Down. */
const KEPT = 0.15;
/** Longest wait for the list to stop moving. */
const PATIENCE_FRAMES = 120;
/** Newly measured rows can move the list again, so it must stand still for several frames. */
const STILL_FRAMES = 4;
/** Retries while a closing dialog still covers the chat. */
const RETRY_MS = 100;
const MOST_TRIES = 20;
/** With these keys the focus may stay on the body: Tab goes on to the header from there. */
const GOES_ROUND = /^(Tab|Shift|Alt|Control|Meta)$/;

/** By a menu or dialog. */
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

/** Keyboard navigation through a chat's messages, found by their elements in the DOM. */
export function createKeyReader(viewport: Viewport) {
  let frame: HTMLElement | undefined;
  /** The element among the messages that had the focus last, and its distance from the top. */
  let held: { element: HTMLElement; top: number } | undefined;
  /** Set while Tab moves the focus: which message in view gets it, and the old scroll position. */
  let tabbed: { to: 0 | -1; scrollTop: number } | undefined;

  /** Rendered messages from top to bottom; their order in the DOM can differ for a moment. */
  const messages = () =>
    [...(frame?.querySelectorAll<HTMLElement>(MESSAGE) ?? [])]
      .filter(isActive)
      .sort((one, other) => placeOf(one).top - placeOf(other).top);

  const scroller = () => {
    const [first] = messages();
    return first && scrollerAround(first);
  };

  /** The visible area of the list, without the part covered at its top. */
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

  /** Scrolls like a drag of the user. */
  function scroll(by: (area: HTMLElement) => number): void {
    const area = scroller();
    if (!area) return;
    viewport.beginDrag();
    area.scrollTop += by(area);
    viewport.endDrag();
  }

  /** Calls `act` once the list stands still and new rows are rendered. */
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

  /**
   * Focuses the next message. Returns false at the last one rendered, and within a message taller
   * than the screen.
   */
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

  /** Focuses the last message once the list has reached its end. */
  const readEnd = (isWanted = () => true) =>
    whenStill(() => {
      // While the list is coming to rest, the last message may still be out of view.
      if (isWanted()) focus((viewport.isAtEnd() ? messages() : inView()).at(-1));
    }, viewport.isAtEnd);

  /** Returns false if the browser should handle the key. */
  function press(key: string, from: HTMLElement): boolean {
    if (key === 'PageDown' || key === 'PageUp') {
      turnPage(key === 'PageDown' ? 1 : -1);
      return true;
    }
    // Poll options, text fields and the like use the remaining keys themselves.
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

  /** Makes Tab leave the list after this message's controls. Arrow keys lead to other messages. */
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

  /** Corrects the focus when Tab enters the list: the DOM has rows off screen too, in any order. */
  function onFocusIn(event: FocusEvent): void {
    const element = event.target as HTMLElement;
    const area = scroller();
    if (!area?.contains(element)) return;
    if (tabbed && !area.contains(event.relatedTarget as Node | null)) {
      area.scrollTop = tabbed.scrollTop; // undoes the browser's own scrolling
      const seen = inView();
      const place = seen.find((one) => one === held?.element) ?? seen.at(tabbed.to);
      tabbed = undefined;
      if (place && place !== element) return focus(place);
    }
    held = { element, top: element.getBoundingClientRect().top };
  }

  /** The message highlighted by a jump. */
  function litMessage(): HTMLElement | undefined {
    const lit = [...(frame?.querySelectorAll('[data-lit]') ?? [])].find(isActive);
    return lit && messages().find((one) => lit.parentElement!.contains(one));
  }

  /** Where reading continues after the focused message was removed. */
  const lastPlace = () => {
    if (!held) return startingPlace();
    return held.element.isConnected ? held.element : nearest(held.top);
  };

  /** Sets the focus in a new chat, and after the focused message was removed. */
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
    /** Focuses the last message once the down button has disappeared. Not while the user writes. */
    readEnd(): void {
      readEnd(() => {
        const { activeElement } = document;
        return activeElement === document.body || !!scroller()?.contains(activeElement);
      });
    },

    /** Focuses the last message read, after a press has removed the focused element. */
    readOn(): void {
      const isLost = () => document.activeElement === document.body;
      whenStill(() => isLost() && focus(lastPlace()), isLost);
    },

    /** Focuses the message that a jump led to, once the dialog it was chosen in has closed. */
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
