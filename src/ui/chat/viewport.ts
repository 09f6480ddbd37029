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

/** Distance that still counts as being at the end. */
const END_PX = 32;
/** Rows are already rendered this far beyond the screen. */
const CLOSE_PX = 500;
/** The list has settled after this time without movement of rows, images or the keyboard. */
const STILL_MS = 200;
/** With more new rows at once, the list doesn't find its end. */
const FOLLOWED_ROWS = 6;
/** Greatest height that is covered at the list's top. */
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
  /** Messages after the last row, which are never shown. */
  hiddenEnd: readonly number[];
  /** The row that the window was opened at; undefined for its end. */
  start: number | undefined;
  /** Height covered at the list's top. */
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

/** What the viewport changes on screen. */
export interface ViewportDisplay {
  slide: (direction: Direction) => void;
  seeking: (direction: Direction) => void;
  controls: (show: boolean, canReturn: boolean) => void;
  revealDate: (day: number, time: number) => void;
  /** Called when covering the list's top no longer hides the message that the user came for. */
  freeTop: () => void;
  hideDate: () => void;
}

/** Knows what the user sees of a chat, scrolls to messages, and tells the store what was read. */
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
  /** The down button appears only while this is `still`: at rest, or moved by the user. */
  let motion: 'opening' | 'following' | 'still' = 'opening';
  let stillTimer: ReturnType<typeof setTimeout> | undefined;
  /** On the way to the newest messages. `isQuiet`: the user hasn't asked for that. */
  let heading: { isQuiet: boolean } | undefined;
  /** The message to highlight when it first comes into view. */
  let entryFlash: number | undefined;
  const returns = jumpReturns();
  const date = createFloatingDate(display);
  /** The first row added since the dragged list was last at its end. */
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
      look(); // messages seen while unsent may have their `seq` now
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
    // Messages missing at the end are being loaded, and the list will scroll to them.
    const isFollowing = end.isStaying() || !!heading?.isQuiet || (!list && input.atEnd);
    const isAway = (!input.scope && hasNewer()) || (!atEnd && motion === 'still');
    display.controls(isAway && !isFollowing, returns.size > 0);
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
    remeasure(); // a new list may have been scrolled before it was complete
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

  /** Called when the same window has changed. */
  function keepEnd(before: ViewportInput): void {
    const { rows, hasNewer: isBehind } = input;
    const last = placeOf(before.rows.at(-1)?.key);
    if (isDragged && !before.hasNewer && last >= 0) joined ??= rows[last + 1]?.key;
    if (jumps.isUnderWay() || isDragged || heading) return;
    if (atEnd && isManual && !end.isStaying()) remeasure();
    if (!end.isStaying() && (!atEnd || before.hasNewer)) return;
    if (before.hasNewer && !isBehind && rows.length - before.rows.length > FOLLOWED_ROWS) {
      end.leave();
      reanchorWindow(chatId, null);
      return;
    }
    if (!isBehind || lastSeq(rows) === lastSeq(before.rows)) return end.stay();
    // A page arrived that isn't the last one. Only a user who has just written is taken to the
    // newest messages.
    end.leave();
    const newest = rows.at(-1);
    if (newest?.type === 'msg' && newest.m.seq === null) void toLatest(true);
  }

  /** After a drag: follows the new rows if the list stands where its end was before them. */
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

  /** At the newest messages, or scrolling to them. */
  const isAtLatest = () => (atEnd || end.isStaying()) && !input.scope && !hasNewer();

  /** Resolves to true when the message is in view, to false if the jump failed or was cancelled. */
  function runJump(seq: number, recordOrigin = true): Promise<boolean> {
    if (!isSafeSeq(seq)) return Promise.resolve(false);
    jumps.end();
    isManual = false;
    heading = undefined;
    const origin = isAtLatest() ? 'end' : visible.seq;
    end.leave();
    date.reset();
    return jumps.begin(seq, recordOrigin ? origin : null);
  }

  /** Farther away the scroll isn't animated: across rows not rendered yet it would stop short. */
  const isCloseToEnd = () => distance < CLOSE_PX;

  /**
   * `quietly`: the user didn't ask for it, so a failure shows no notice. A later call replaces this
   * one.
   */
  async function toLatest(quietly = false): Promise<void> {
    jumps.end();
    end.leave();
    const mine = { isQuiet: quietly };
    heading = mine;
    const isReplaced = () => heading !== undefined && heading !== mine;
    const { scope } = input;
    if (scope) input.exitScope();
    try {
      if (hasNewer()) {
        display.slide(1);
        display.seeking(1);
        if ((await openLatest(chatId)) || isReplaced()) return;
        heading = undefined;
        display.slide(0);
        if (quietly) list?.scrollToEnd(false);
        else toast(t('api.somethingWentWrongTryAgain'), 'err');
      } else if (!scope) {
        heading = undefined;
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
      heading = undefined;
      display.slide(0);
      toast(errText(error), 'err');
    } finally {
      if (!jumps.isUnderWay() && !isReplaced()) display.seeking(0);
      updateControls();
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

  /** Before a restart: anchors the window where the user is, or at the next message not hidden. */
  function keepPlace(): void {
    const held = list;
    if (!held || input.scope) return;
    if (atEnd && reanchorWindow(chatId, null)) return;
    const hidden = usePrefs.getState().hiddenSenders[chatId] ?? [];
    const top = Math.max(0, topIndex());
    const seqs = input.rows.map((row, index) =>
      index >= top && row.type === 'msg' && !hidden.includes(row.m.sender.id) ? row.m.seq : null,
    );
    // Skips a row that only ends in view: the position would move up by it with each restart.
    const beginsInView = (index: number) => {
      const place = held.topOf(index) ?? -1;
      return place >= 0 && place < height;
    };
    const seq = seqs.find((one, index) => one && beginsInView(index)) ?? seqs.find((one) => one);
    if (seq) reanchorWindow(chatId, seq);
  }

  /** Scrolls to the user's own new message from any position. */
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
    /** Call it before the new rows are painted. */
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
        // No row came into view, but messages of hidden people may count as read now.
        if (next.hiddenEnd.length > before.hiddenEnd.length) look();
      }
      if (next.rows.length === 0) atEnd = true;
      returns.forget(useStore.getState().chats[chatId]?.cleared_seq ?? 0);
      if (heading && !next.scope && !hasNewer() && list) {
        heading = undefined;
        list.scrollToEnd(isCloseToEnd());
      }
      updateControls();
    },

    /** Makes this the list that the user sees and moves. Returns the cleanup. */
    present: (presented: TimelineListHandle): (() => void) => {
      list = presented;
      remeasure();
      // More messages arrived while it opened.
      if (atEnd && input.atEnd && !input.scope && hasNewer()) end.stay();
      jumps.present();
      if (heading && !input.scope && !hasNewer()) {
        heading = undefined;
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
      if (isFocused) date.follow(list, input.rows, input.covered, !jumps.isUnderWay() && !heading);
    },

    beginDrag: () => {
      if (!isDragged) joined = undefined;
      isManual = true;
      isDragged = true;
      heading = undefined;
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

    /** Highlights a message that is in view, or about to scroll there by itself. */
    flashEntry(seq: number): void {
      if (jumps.isUnderWay()) return;
      entryFlash = seq;
      look();
    },

    /** Called when the screen comes to the front. Returns the cleanup. */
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
        // While only some people's messages are shown, the user's own new one would be missing.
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
        heading = undefined;
        end.leave();
        clearTimeout(stillTimer);
        marks.stop();
        date.reset();
      };
    },
  };
}

export type Viewport = ReturnType<typeof createViewport>;
