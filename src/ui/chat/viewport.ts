import { AppState, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { triggerJumpFlash } from '@/lib/jump-flash';
import { usePrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import { openLatest, reanchorWindow, useStore } from '@/lib/store';
import { isSafeSeq } from '@/lib/store/window/window-rules';
import { toast } from '@/lib/toast';
import { createFloatingDate } from './floating-date';
import { createJumps } from './jump';
import { createReadMarks } from './read-marks';
import { createStayingAtEnd } from './staying-at-end';
import type { Direction } from './timeline-model';
import { rowOfSeq, type TimelineRow } from './timeline-rows';
import type { TimelineListHandle } from './TimelineList';
import { jumpReturns, lastSeq, NOTHING_VISIBLE, summarize } from './viewport-rules';

/** So far from the end still counts as being there. */
const END_PX = 32;
/** So far beyond the screen the rows are drawn already. */
const CLOSE_PX = 500;
/** Rows join, pictures grow, the keyboard comes: a list that stands still for so long has found its place. */
const STILL_MS = 200;
/** With more of them at once, the list loses its way to the end. */
const FOLLOWED_ROWS = 6;
/** What lies over the top of the list is never higher. */
const TOP_PX = 100;
/** The window of messages that the timeline shows. */
export interface ViewportInput {
  rows: readonly TimelineRow[];
  revision: number;
  /** Names the chosen senders whose messages alone are shown; "" for all. */
  scope: string;
  /** The window opens at its end. */
  atEnd: boolean;
  /** Messages exist after the window. */
  hasNewer: boolean;
  /** Behind the last row, and never shown. */
  hiddenEnd: readonly number[];
  /** The row that the window was opened at; undefined for its end. */
  start: number | undefined;
  /** So much of the list's top lies under something. */
  covered: number;
  exitScope: () => void;
}

/** Whether the last message is one that the user has just written. */
function hasWritten(
  before: readonly MessageRecord[] | undefined,
  now: readonly MessageRecord[] | undefined,
): boolean {
  const last = now?.at(-1);
  return last?.status === 'pending' && now !== before && !before?.some(({ id }) => id === last.id);
}

/** What the viewport moves on the screen. */
export interface ViewportDisplay {
  slide: (direction: Direction) => void;
  seeking: (direction: Direction) => void;
  controls: (show: boolean, canReturn: boolean) => void;
  revealDate: (day: number, time: number) => void;
  /** From now on something may lie over the top of the list: nothing stands there that the reader came for. */
  freeTop: () => void;
  hideDate: () => void;
}

/** Knows what the reader of a chat sees, takes them to messages, and tells the store what was read. */
export function createViewport(chatId: string, first: ViewportInput, display: ViewportDisplay) {
  let input = first;
  let list: TimelineListHandle | undefined;
  let visible = NOTHING_VISIBLE;
  let { atEnd } = first;
  let distance = 0;
  let height = 0;
  let isFocused = false;
  /** The reader has moved the list since the last jump. */
  let isManual = false;
  let isDragged = false;
  /** Only a list that stands, or that the reader moves, tells whether they need a way to its end. */
  let motion: 'opening' | 'following' | 'still' = 'opening';
  let stillTimer: ReturnType<typeof setTimeout> | undefined;
  /** On the way to the newest messages. */
  let isHeadingForLatest = false;
  /** Lights up when it first comes into view. */
  let entryFlash: number | undefined;
  const returns = jumpReturns();
  const date = createFloatingDate(display);
  /** The first row that joined since the list, in the reader's hand, was last at its end. */
  let joined: string | undefined;
  const end = createStayingAtEnd({
    isAtEnd: () => {
      remeasure();
      return atEnd;
    },
    scrollToEnd: () => {
      awaitStillness();
      list?.scrollToEnd(true);
    },
    settled: () => {
      look(); // messages that were in view unsent may have their place in the history now
      updateControls();
    },
    hasMore: () => input.hasNewer || !!list?.isHeld(),
  });
  const jumps = createJumps(chatId, {
    input: () => input,
    list: () => list,
    topIndex: () => topIndex(),
    seqInView: () => visible.seq,
    look: () => look(),
    note: () => note(),
    arrived: (origin, seq) => {
      remeasure();
      if (origin !== 'end' || !atEnd) returns.push(origin, seq);
      updateControls();
    },
    slide: display.slide,
    seeking: display.seeking,
  });
  const marks = createReadMarks(chatId, () => !jumps.isUnderWay() && !!list && canRead());

  const hasNewer = () => !!useStore.getState().hasNewer[chatId];
  const storeRevision = () => useStore.getState().windowRevision[chatId] ?? 0;
  const isCurrent = () => {
    const { openChatId, openingWindow } = useStore.getState();
    return openChatId === chatId && !openingWindow && storeRevision() === input.revision;
  };
  const canRead = () => isFocused && AppState.currentState === 'active' && isCurrent();
  const placeOf = (key: string | null | undefined) =>
    input.rows.findIndex((row) => row.key === key);
  const topIndex = () => placeOf(visible.key);

  function measure(below: number, visibleHeight: number): void {
    distance = below;
    height = visibleHeight;
    const wasAtEnd = atEnd;
    atEnd = distance <= END_PX;
    if (motion !== 'still' || (wasAtEnd && !atEnd && !isDragged)) awaitStillness();
    const isBack = isManual && atEnd && returns.size > 0 && !hasNewer();
    if (isBack) returns.clear();
    if (isBack || atEnd !== wasAtEnd) updateControls();
  }

  function remeasure(): void {
    if (!list) return;
    const { below, height: visibleHeight } = list.extent();
    measure(below, visibleHeight);
  }

  function updateControls(): void {
    if (motion === 'opening') return;
    const isAway = !atEnd && !end.isStaying() && motion === 'still';
    display.controls((!input.scope && hasNewer()) || isAway, returns.size > 0);
  }

  function standStill(): void {
    clearTimeout(stillTimer);
    motion = 'still';
    remeasure();
    updateControls();
    const { start } = input;
    if (list && (start === undefined || (list.topOf(start) ?? 0) > TOP_PX)) display.freeTop();
  }

  function awaitStillness(): void {
    clearTimeout(stillTimer);
    if (motion === 'still') motion = 'following';
    stillTimer = setTimeout(standStill, STILL_MS);
  }

  function note(): void {
    if (jumps.isUnderWay() || !list || !canRead()) return;
    marks.note(input.scope ? 0 : visible.publicSeq, visible.unreadMentions);
  }

  function look(): void {
    if (!list || !isCurrent()) return;
    remeasure(); // a list that has just opened may have been scrolled before all of it was there
    const rows = list.rowsInView();
    const { unreadMentionSeqs, chats } = useStore.getState();
    const isAtLastRow = rows.at(-1)?.key === input.rows.at(-1)?.key;
    visible = summarize(
      rows,
      {
        seqs: unreadMentionSeqs[chatId],
        count: chats[chatId]?.unread_mentions ?? 0,
      },
      isAtLastRow ? input.hiddenEnd : [],
    );
    if (entryFlash !== undefined && rowOfSeq(rows, entryFlash) >= 0) {
      triggerJumpFlash(chatId, entryFlash);
      entryFlash = undefined;
    }
    jumps.see(rows);
    note();
  }

  /** For another state of the same window. */
  function keepEnd(before: ViewportInput): void {
    const { rows, hasNewer: isBehind } = input;
    const last = placeOf(before.rows.at(-1)?.key);
    if (isDragged && !before.hasNewer && last >= 0) joined ??= rows[last + 1]?.key;
    if (jumps.isUnderWay() || isDragged || isHeadingForLatest) return;
    if (atEnd && isManual && !end.isStaying()) remeasure();
    if (!end.isStaying() && (!atEnd || before.hasNewer)) return;
    if (before.hasNewer && !isBehind && rows.length - before.rows.length > FOLLOWED_ROWS) {
      end.leave();
      reanchorWindow(chatId, null);
      return;
    }
    if (!isBehind || lastSeq(rows) === lastSeq(before.rows)) return end.stay();
    // A page has come, and not the last one: whoever has just written wants to see that, others read on from here.
    end.leave();
    const newest = rows.at(-1);
    if (newest?.type === 'msg' && newest.m.seq === null) void toLatest(true);
  }

  /** The reader has let go of the list: it follows the new rows if it stands where its end was before one of them joined. */
  function catchUp(): void {
    const first = placeOf(joined);
    if (!list || first < 0) return;
    const { heightFrom, extent } = list;
    const { below } = extent();
    const isOldEnd = input.rows.some(
      (_, at) => at >= first && Math.abs(heightFrom(at) - below) <= END_PX,
    );
    if (isOldEnd) end.stay();
  }

  /** At the newest messages, or just following them. */
  const isAtLatest = () => (atEnd || end.isStaying()) && !input.scope && !hasNewer();

  /** True when the message was brought into view; false also when something else came in between. */
  function runJump(seq: number, recordOrigin = true): Promise<boolean> {
    if (!isSafeSeq(seq)) return Promise.resolve(false);
    jumps.end();
    isManual = false;
    isHeadingForLatest = false;
    const origin = isAtLatest() ? 'end' : visible.seq;
    end.leave();
    date.reset();
    return jumps.begin(seq, recordOrigin ? origin : null);
  }

  /** Over rows that weren't drawn yet the list would miss its end by one or two of them. */
  const isCloseToEnd = () => distance < CLOSE_PX;

  /** `quietly`: nobody asked for it, so nobody is told that it failed. */
  async function toLatest(quietly = false): Promise<void> {
    jumps.end();
    end.leave();
    isHeadingForLatest = true;
    const { scope } = input;
    if (scope) input.exitScope();
    try {
      if (hasNewer()) {
        display.slide(1);
        display.seeking(1);
        if (await openLatest(chatId)) return;
        isHeadingForLatest = false;
        display.slide(0);
        if (quietly) list?.scrollToEnd(false);
        else toast(t('api.somethingWentWrongTryAgain'), 'err');
      } else if (!scope) {
        isHeadingForLatest = false;
        if (isCloseToEnd()) {
          list?.scrollToEnd(true);
          return;
        }
        display.slide(1);
        if (reanchorWindow(chatId, null)) return;
        display.slide(0);
        list?.scrollToEnd(false);
      }
    } catch (error) {
      isHeadingForLatest = false;
      display.slide(0);
      toast(errText(error), 'err');
    } finally {
      if (!jumps.isUnderWay()) display.seeking(0);
    }
  }

  /** Back to where the last jump came from, else to the newest messages. */
  async function down(): Promise<void> {
    isManual = false;
    date.reset();
    const back = returns.pop();
    updateControls();
    if (back === undefined || back === 'end') await toLatest();
    else await runJump(back, false);
  }

  /** The list is about to start anew: where the reader is now, or at the next message of somebody who isn't hidden. */
  function keepPlace(): void {
    const held = list;
    if (!held || input.scope) return;
    if (atEnd && reanchorWindow(chatId, null)) return;
    const hidden = usePrefs.getState().hiddenSenders[chatId] ?? [];
    const top = Math.max(0, topIndex());
    const seqs = input.rows.map((row, index) =>
      index >= top && row.type === 'msg' && !hidden.includes(row.m.sender.id) ? row.m.seq : null,
    );
    // The first one may end right below the edge: from time to time one would be a message further up.
    const beginsInView = (index: number) => {
      const place = held.topOf(index) ?? -1;
      return place >= 0 && place < height;
    };
    const seq = seqs.find((one, index) => one && beginsInView(index)) ?? seqs.find((one) => one);
    if (seq) reanchorWindow(chatId, seq);
  }

  /** The user's own new message is to be seen, wherever they were reading. */
  function followOwn(before: readonly TimelineRow[]): void {
    const last = input.rows.at(-1);
    const isNew = last?.type === 'msg' && last.own && last.m.status === 'pending';
    if (!isNew || before.length === 0 || before.at(-1)?.key === last.key) return;
    if (before.some(({ key }) => key === last.key)) return;
    returns.clear();
    if (end.isStaying() && input.hasNewer) list?.scrollToEnd(true);
    else if (!end.isStaying() && (!atEnd || hasNewer())) void toLatest(true);
  }

  return {
    /** Before the frame in which the new rows are shown. */
    bind(next: ViewportInput): void {
      const before = input;
      input = next;
      if (next.revision !== before.revision || next.scope !== before.scope) {
        visible = NOTHING_VISIBLE;
        date.reset();
        ({ atEnd } = next);
        end.leave();
      } else if (list && !next.scope) {
        keepEnd(before);
        followOwn(before.rows);
        // Nothing has come into view, but something was passed.
        if (next.hiddenEnd.length > before.hiddenEnd.length) look();
      }
      if (next.rows.length === 0) atEnd = true;
      returns.forget(useStore.getState().chats[chatId]?.cleared_seq ?? 0);
      if (isHeadingForLatest && !next.scope && !hasNewer() && list) {
        isHeadingForLatest = false;
        list.scrollToEnd(isCloseToEnd());
      }
      updateControls();
    },

    /** A list has become the one that the reader sees and moves. What it gives back ends that. */
    present: (presented: TimelineListHandle): (() => void) => {
      list = presented;
      remeasure();
      jumps.present();
      if (isHeadingForLatest && !input.scope && !hasNewer()) {
        isHeadingForLatest = false;
        if (!input.atEnd) list.scrollToEnd(false);
      }
      look();
      return () => {
        if (list !== presented) return;
        list = undefined;
        visible = NOTHING_VISIBLE;
        marks.drop();
        date.reset();
      };
    },

    onSeen: look,

    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      if (!list) return;
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      const visibleHeight = layoutMeasurement.height;
      measure(Math.max(0, contentSize.height - visibleHeight - contentOffset.y), visibleHeight);
      if (atEnd && list.extent().below <= END_PX) joined = undefined;
      if (end.isStaying()) end.stay();
      if (isFocused)
        date.follow(list, input.rows, input.covered, !jumps.isUnderWay() && !isHeadingForLatest);
    },

    beginDrag: () => {
      if (!isDragged) joined = undefined;
      isManual = true;
      isDragged = true;
      isHeadingForLatest = false;
      end.leave();
      standStill();
      display.freeTop();
      date.beginDrag();
    },
    endDrag: () => {
      isDragged = false;
      catchUp();
      date.endDrag();
    },
    beginMomentum: () => {
      if (joined) end.leave();
      date.beginMomentum();
    },
    endMomentum: () => {
      catchUp();
      joined = undefined;
      date.endMomentum();
    },

    runJump,
    down,
    latest: () => toLatest(),
    keepPlace,
    getOrigin: () => visible.seq,
    isAtEnd: () => atEnd,
    isAtLatest,
    isInFront: () => isFocused,
    covered: () => input.covered,

    /** The message is in view, or about to come there by itself: it only lights up. */
    flashEntry(seq: number): void {
      if (jumps.isUnderWay()) return;
      entryFlash = seq;
      look();
    },

    /** The screen is in front from now on. What it gives back ends that. */
    focus(): () => void {
      isFocused = true;
      look();
      const app = AppState.addEventListener('change', (status) => {
        if (status === 'active') look();
        else {
          marks.drop();
          date.reset();
        }
      });
      let could = canRead();
      const unsubscribe = useStore.subscribe((now, before) => {
        if (now.hasNewer[chatId] !== before.hasNewer[chatId]) updateControls();
        // Among some people's messages the user's own new one would be nowhere.
        if (input.scope && hasWritten(before.msgs[chatId], now.msgs[chatId])) void toLatest(true);
        const can = canRead();
        if (can && !could) look();
        could = can;
      });
      const unfollow = usePrefs.subscribe(({ hiddenSenders: now }, { hiddenSenders: before }) => {
        if (now[chatId] !== before[chatId]) keepPlace();
      });
      return () => {
        isFocused = false;
        app.remove();
        unsubscribe();
        unfollow();
        jumps.end();
        isHeadingForLatest = false;
        end.leave();
        clearTimeout(stillTimer);
        marks.stop();
        date.reset();
      };
    },
  };
}

export type Viewport = ReturnType<typeof createViewport>;
