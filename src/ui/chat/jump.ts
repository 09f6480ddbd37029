import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { triggerJumpFlash } from '@/lib/jump-flash';
import { openAround, reanchorWindow, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import type { Direction } from './timeline-model';
import { rowOfSeq, type TimelineRow } from './timeline-rows';
import type { TimelineListHandle } from './TimelineList';
import { isNear, jumpDirection, type Origin } from './viewport-rules';

/** How long a target inside the window may take to come into view. */
const ARRIVAL_MS = 3_000;

interface Jump {
  seq: number;
  /** Where the down button returns to. */
  origin: Origin | null;
  settle: (hasArrived: boolean) => void;
  timer?: ReturnType<typeof setTimeout>;
  /** Waits for the timeline to show all senders again. */
  isDeferred: boolean;
  /** The window with the target is loaded or loading. */
  isFound: boolean;
  /** Revision of the window with the target, if a new one was needed. */
  revision?: number;
  isSeen: boolean;
}

/** What a jump reads from the timeline and calls on it. */
export interface JumpGround {
  /** What is drawn now. */
  input: () => {
    rows: readonly TimelineRow[];
    revision: number;
    scope: string;
    exitScope: () => void;
  };
  list: () => TimelineListHandle | undefined;
  /** Index of the first visible row, and `seq` of the first visible message. */
  topIndex: () => number;
  seqInView: () => number | null;
  look: () => void;
  note: () => void;
  /** Called when the target is in view; `origin` is where the jump began. */
  arrived: (origin: Origin | null, seq: number) => void;
  slide: (direction: Direction) => void;
  seeking: (direction: Direction) => void;
}

/** Jumps to messages, one at a time: a new jump cancels the previous one. */
export function createJumps(chatId: string, ground: JumpGround) {
  let jump: Jump | undefined;
  const storeRevision = () => useStore.getState().windowRevision[chatId] ?? 0;

  function end(hasArrived = false): void {
    if (!jump) return;
    const { settle, timer } = jump;
    clearTimeout(timer);
    jump = undefined;
    ground.slide(0);
    ground.seeking(0);
    settle(hasArrived);
  }

  function fail(mine: Jump, why: string, kind?: 'err'): void {
    if (jump !== mine) return;
    end();
    toast(why, kind);
    ground.note();
  }
  const miss = (mine: Jump) => fail(mine, t('chat.messageUnavailable'));

  const expectSoon = (mine: Jump) => {
    mine.timer ??= setTimeout(() => miss(mine), ARRIVAL_MS);
  };

  function tryToArrive(): void {
    if (!jump?.isFound || !jump.isSeen) return;
    const { origin, seq } = jump;
    triggerJumpFlash(chatId, seq);
    end(true);
    ground.arrived(origin, seq);
  }

  async function scrollTo(mine: Jump, index: number): Promise<void> {
    mine.isFound = true;
    expectSoon(mine);
    const list = ground.list();
    if (!list) return;
    await list.scrollToRow(index, isNear(index, ground.topIndex()));
    if (jump !== mine) return;
    ground.look();
    ground.note();
  }

  async function perform(mine: Jump): Promise<void> {
    const { seq, origin } = mine;
    const { rows, scope } = ground.input();
    const index = rowOfSeq(rows, seq);
    const isThere = index >= 0 && !!ground.list();
    if (isThere && (scope || isNear(index, ground.topIndex()))) return scrollTo(mine, index);
    const from = typeof origin === 'number' ? origin : ground.seqInView();
    const direction = jumpDirection(rows, from, seq);
    ground.slide(direction);
    if (isThere && reanchorWindow(chatId, seq)) {
      Object.assign(mine, { isFound: true, revision: storeRevision() });
      return undefined;
    }
    ground.seeking(direction);
    const source = await openAround(chatId, seq);
    if (jump !== mine) return undefined;
    ground.seeking(0);
    if (source === 'sqlite' || source === 'network') {
      Object.assign(mine, { isFound: true, revision: storeRevision() });
      if (ground.list() && ground.input().revision === mine.revision) {
        expectSoon(mine);
        tryToArrive();
      }
      return undefined;
    }
    const loaded = source === 'loaded' ? rowOfSeq(ground.input().rows, seq) : -1;
    return loaded < 0 ? miss(mine) : scrollTo(mine, loaded);
  }

  const start = (mine: Jump) =>
    void perform(mine).catch((error) => fail(mine, errText(error), 'err'));

  return {
    isUnderWay: () => jump !== undefined,
    end,

    /** Resolves to true when the message is in view, to false if the jump fails or is cancelled. */
    begin: (seq: number, origin: Origin | null): Promise<boolean> =>
      new Promise((settle) => {
        const { rows, scope, exitScope } = ground.input();
        const isDeferred = !!scope && rowOfSeq(rows, seq) < 0;
        jump = { seq, origin, settle, isDeferred, isFound: false, isSeen: false };
        if (isDeferred) exitScope();
        else start(jump);
      }),

    /** These rows are in view. */
    see(rows: readonly TimelineRow[]): void {
      if (jump && rowOfSeq(rows, jump.seq) >= 0) jump.isSeen = true;
      tryToArrive();
    },

    /** Called when another list becomes the visible one: continues a jump that waited for it. */
    present(): void {
      if (!jump) return ground.slide(0);
      const { revision, scope } = ground.input();
      if (jump.revision === revision) expectSoon(jump);
      const isWaiting = jump.isDeferred ? !scope : jump.isFound && !jump.revision;
      if (!isWaiting) return undefined;
      jump.isDeferred = false;
      return start(jump);
    },
  };
}
