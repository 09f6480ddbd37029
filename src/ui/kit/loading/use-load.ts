import { startTransition, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { getToken } from '@/lib/api';
import { ApiError, isDenied, isRefusal } from '@/lib/api-error';
import { inTime } from '@/lib/ask';
import { isInDoubt, tellError, tellFailedCheck } from '@/lib/checking';
import { reloadViews } from '@/lib/reload-views';
import { useScreenFocus } from '../screen/use-screen-focus';
import { untilUncovered, useVisit, type Visit } from '../screen/use-visit';
import { useOnceOnline } from './use-once-online';
import { useViewReload } from './use-view-reload';

/** The state of something that a screen loads from the server. */
export type Loaded<Value> =
  | { kind: 'loading' }
  | { kind: 'failed'; error: unknown }
  /** `failure`: the error of a later load. `value` is still that of the earlier one. */
  | { kind: 'ready'; value: Value; failure?: unknown };

export interface Load<Value> {
  loaded: Loaded<Value>;
  /** Loads again. The shown value stays meanwhile; after a failure, `loaded` is "loading" again. */
  reload: () => void;
  /**
   * Shows the answer of a change without loading, and drops loads that are under way. A function
   * gets the newest value, so that several changes of one list don't undo each other; before there
   * is a value, it isn't called.
   */
  show: (value: Value | ((shown: Value) => Value)) => void;
  /**
   * For what is saved whole. `save` gets the newest value, even if it came after the press, and its
   * result is shown. If it fails, loads again, since the server may have saved it. Before anything
   * is loaded, nothing is saved.
   */
  edit: (save: (latest: Value) => Promise<Value>) => Promise<Value | undefined>;
}

export interface LoadOptions {
  /** Doesn't load again when the user comes back, which would move a long list under them. */
  stays?: boolean;
  /** Drops the shown value when a later load says that it is gone or no longer allowed. */
  untilDenied?: boolean;
  /** Drops the shown value when any later load fails: for decisions that need the current state. */
  untilFailed?: boolean;
  /** While on screen, loads again this many milliseconds after each answer: others change it. */
  every?: number;
}

const LOADING = { kind: 'loading' } as const;

/** The error of the last load, also while an earlier value is still shown. */
export const failureOf = (loaded: Loaded<unknown>): unknown =>
  loaded.kind === 'failed' ? loaded.error : loaded.kind === 'ready' ? loaded.failure : undefined;

/** Whether the last load failed for lack of a connection. */
function isCutOff(loaded: Loaded<unknown>): boolean {
  const failure = failureOf(loaded);
  return failure instanceof ApiError && failure.code === 'offline';
}

const isChange = <Value>(
  next: Value | ((shown: Value) => Value),
): next is (shown: Value) => Value => typeof next === 'function';

/**
 * Loads what a screen shows, whenever the screen comes to the front, and for each new `key`. A null
 * `key` loads nothing. Late answers are dropped. If a later load fails, the shown value stays.
 * Loads again when the connection returns, and after a change whose answer was lost, since the
 * server may have made it.
 */
export function useLoad<Value>(
  key: string | null,
  load: () => Promise<Value>,
  options: LoadOptions = {},
): Load<Value> {
  const held = useFirstLoad(key, load, options);
  const { loaded, show } = held;
  const isInFront = useScreenFocus();
  const latest = useRef(loaded);
  useEffect(() => {
    latest.current = loaded;
  });
  useViewReload(isInFront && loaded.kind === 'ready' && !options.stays, async () => {
    const value = await load();
    if (latest.current === loaded) show(value);
  });
  return held;
}

/**
 * Like `useLoad`, for lists that load page by page: after a lost answer it doesn't load again,
 * which would take the reader back to the top.
 */
export function useFirstLoad<Value>(
  key: string | null,
  load: () => Promise<Value>,
  { stays = false, untilDenied = false, untilFailed = false, every }: LoadOptions = {},
): Load<Value> {
  const isInFront = useScreenFocus();
  const [held, setHeld] = useState<{ key: string | null; loaded: Loaded<Value> }>();
  const [attempt, setAttempt] = useState(0);
  const turn = useRef(0);
  const newest = useRef<{ key: string | null; value: Value }>(undefined);
  const begin = useEffectEvent(load);
  /** The attempt that has been answered, with its key. */
  const answered = useRef('');

  useEffect(() => {
    const order = `${attempt} ${key}`;
    if (key === null || !isInFront || (stays && answered.current === order)) return undefined;
    turn.current += 1;
    const mine = turn.current;
    const settle = (next: Loaded<Value>) => {
      if (mine !== turn.current) return;
      if (next.kind === 'ready') {
        newest.current = { key, value: next.value };
        answered.current = order;
      }
      const isGone =
        next.kind === 'failed' && (untilFailed || (untilDenied && isDenied(next.error)));
      // Renders a large answer in pieces, so that the page stays responsive.
      startTransition(() =>
        setHeld((old) =>
          next.kind === 'failed' && !isGone && old?.key === key && old.loaded.kind === 'ready'
            ? { key, loaded: { ...old.loaded, failure: next.error } }
            : { key, loaded: next },
        ),
      );
    };
    let next: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    void inTime(begin())
      .then(
        (value) => settle({ kind: 'ready', value }),
        (error: unknown) => settle({ kind: 'failed', error }),
      )
      .then(() => {
        if (every === undefined || isOver) return;
        next = setTimeout(() => setAttempt((before) => before + 1), every);
      });
    return () => {
      turn.current += 1;
      isOver = true;
      clearTimeout(next);
    };
  }, [attempt, every, isInFront, key, stays, untilDenied, untilFailed]);

  const reload = useCallback(() => {
    setHeld((old) => (old?.loaded.kind === 'failed' ? undefined : old));
    setAttempt((before) => before + 1);
  }, []);
  const show = useCallback(
    (next: Value | ((shown: Value) => Value)) => {
      const latest = newest.current;
      if (isChange(next) && latest?.key !== key) return;
      turn.current += 1;
      const value = isChange(next) ? next(latest!.value) : next;
      newest.current = { key, value };
      setHeld((old) => {
        const isLater = isChange(next) && old?.key === key && old.loaded.kind === 'ready';
        return { key, loaded: isLater ? { ...old.loaded, value } : { kind: 'ready', value } };
      });
    },
    [key],
  );
  const edit = useCallback(
    async (save: (latest: Value) => Promise<Value>) => {
      const latest = newest.current;
      if (latest?.key !== key) return undefined;
      try {
        const value = await save(latest.value);
        show(value);
        return value;
      } catch (error) {
        reload();
        throw error;
      }
    },
    [key, reload, show],
  );
  const loaded = held?.key === key ? held.loaded : LOADING;
  useOnceOnline(isCutOff(loaded), reload);
  return { loaded, reload, show, edit };
}

/** `stays` tells whether the user is still on the screen. If not, show no notice or screen. */
interface Outcome<Answer> {
  /** Runs after a success: shows a notice, opens a screen, loads again. */
  done?: (answer: Answer, stays: Visit) => void;
  /** Runs in place of the notice with the error's text. */
  failed?: (error: unknown, stays: Visit) => void;
  /** Also runs if the change may already have been made: shows the list where it would be. */
  inDoubt?: (stays: Visit) => void;
}

type Work<Answer> = (stays: Visit) => Promise<Answer>;

const hasLeft: Visit = () => false;

/**
 * What is changed and, for a setting, the new value. Another value is sent after the running one,
 * and the last one counts. The same value is ignored while it is under way, and so is a second
 * press on what creates, sends or pays.
 */
type Matter = string | { of: string; to: string };

/** Each matter that is being changed, with the last value that was asked for. */
type Changing = ReadonlyMap<string, string>;

const NONE: Changing = new Map();

/**
 * For items or controls that can change at the same time. Changes are sent at once, or in turn if
 * each builds on the one before: the rows of a list that is saved whole (see `edit`), the switches
 * of one record. The callbacks of `outcome` are skipped once the screen has gone or another account
 * is signed in.
 *
 * A control must show what the server has confirmed, not a copy: then it returns to that by itself
 * when saving fails.
 */
export function useChanges(
  sent: 'at once' | 'in turn' = 'at once',
): [
  changing: Changing,
  change: <Answer>(matter: Matter, work: Work<Answer>, outcome?: Outcome<Answer>) => Promise<void>,
] {
  const visit = useVisit();
  const [changing, setChanging] = useState(NONE);
  const running = useRef(new Map<string, { to: string; end: Promise<void> }>());
  const last = useRef<Promise<void>>(undefined);
  const isThere = useRef(true);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);

  const change = useCallback(
    async <Answer>(
      matter: Matter,
      work: Work<Answer>,
      outcome: Outcome<Answer> = {},
    ): Promise<void> => {
      const { of: key, to } = typeof matter === 'string' ? { of: matter, to: '' } : matter;
      const earlier = running.current.get(key);
      if (earlier?.to === to) return;
      const before = sent === 'in turn' ? last.current : earlier?.end;
      const stays = visit() ?? hasLeft;
      const session = getToken();
      const isWanted = () => isThere.current && getToken() === session;
      const run = async () => {
        if (before) await before;
        if (getToken() !== session) return;
        try {
          const answer = await work(stays).finally(() => untilUncovered(stays));
          if (isWanted()) outcome.done?.(answer, stays);
        } catch (error) {
          if (getToken() !== session) return;
          // After a 403 or 404, somebody else has changed it: the screens are out of date.
          if (!isRefusal(error) || [403, 404].includes(error.status)) reloadViews();
          if (isThere.current && outcome.failed) outcome.failed(error, stays);
          else if (isThere.current && stays()) tellError(error);
          if (!isThere.current || !stays()) tellFailedCheck(error);
          if (isThere.current && isInDoubt(error)) outcome.inDoubt?.(stays);
        }
      };
      const show = () =>
        setChanging(new Map([...running.current].map(([one, { to: wish }]) => [one, wish])));
      const end = run();
      last.current = end;
      running.current.set(key, { to, end });
      show();
      try {
        await end;
      } finally {
        if (running.current.get(key)?.end === end) running.current.delete(key);
        if (isThere.current) show();
      }
    },
    [sent, visit],
  );
  return [changing, change];
}

/** One change at a time: others are ignored meanwhile, and `isChanging` disables the control. */
export function useChange(): [
  isChanging: boolean,
  change: <Answer>(work: Work<Answer>, outcome?: Outcome<Answer>) => Promise<void>,
] {
  const [changing, changeOne] = useChanges();
  const change = useCallback(
    <Answer>(work: Work<Answer>, outcome?: Outcome<Answer>) => changeOne('', work, outcome),
    [changeOne],
  );
  return [changing.size > 0, change];
}

/** Like `useChange`, for several things, one of them at a time. `running` is its name. */
export function useNamedChange(): [
  running: string | null,
  change: <Answer>(name: string, work: Work<Answer>, outcome?: Outcome<Answer>) => Promise<void>,
] {
  const [isChanging, changeOne] = useChange();
  const [name, setName] = useState<string | null>(null);
  const change = useCallback(
    <Answer>(next: string, work: Work<Answer>, outcome?: Outcome<Answer>) =>
      changeOne((stays) => {
        setName(next);
        return work(stays);
      }, outcome),
    [changeOne],
  );
  return [isChanging ? name : null, change];
}
