import { startTransition, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { getToken } from '@/lib/api';
import { ApiError, isDenied, isRefusal } from '@/lib/api-error';
import { inTime } from '@/lib/ask';
import { isInDoubt, tellError, tellFailedCheck } from '@/lib/checking';
import { tellDoubt } from '@/lib/look-again';
import { useScreenFocus } from '../screen/use-screen-focus';
import { useVisit, type Visit } from '../screen/use-visit';
import { useDoubt } from './use-doubt';
import { useOnceOnline } from './use-once-online';

/** What a screen has of something that the server keeps. */
export type Loaded<Value> =
  | { kind: 'loading' }
  | { kind: 'failed'; error: unknown }
  /** `failure`: what was loaded since has failed, and this is what an earlier load gave. */
  | { kind: 'ready'; value: Value; failure?: unknown };

export interface Load<Value> {
  loaded: Loaded<Value>;
  /** Asks again. What is shown stays meanwhile; after a failure the waiting begins anew. */
  reload: () => void;
  /**
   * Shows what a change has just answered, without asking. Loads that are on their way are dropped. A function gets
   * what is shown by then, if there is anything: several changes of one list don't undo each other.
   */
  show: (value: Value | ((shown: Value) => Value)) => void;
  /**
   * For what is saved whole: `save` gets what the last answer left, even if that came after the press, and what it
   * gives is shown. After a failure it loads again, for the server may have done it all the same. Where nothing is
   * held, nothing is saved.
   */
  edit: (save: (latest: Value) => Promise<Value>) => Promise<Value | undefined>;
}

export interface LoadOptions {
  /** Whoever comes back finds what they left, and not the newest: a long list that they were in the midst of. */
  stays?: boolean;
  /** What is shown goes when a later load says that it is no more, or not for the user's eyes any longer. */
  untilDenied?: boolean;
  /** What is shown goes when any later load fails: who decides by it must see how things are. */
  untilFailed?: boolean;
  /** What others change meanwhile: it loads again so many milliseconds after each answer, while it is looked at. */
  every?: number;
}

const LOADING = { kind: 'loading' } as const;

/** What the last load failed with, also where an earlier one is still shown. */
export const failureOf = (loaded: Loaded<unknown>): unknown =>
  loaded.kind === 'failed' ? loaded.error : loaded.kind === 'ready' ? loaded.failure : undefined;

/** The last load failed for want of a connection. */
function isCutOff(loaded: Loaded<unknown>): boolean {
  const failure = failureOf(loaded);
  return failure instanceof ApiError && failure.code === 'offline';
}

const isChange = <Value>(
  next: Value | ((shown: Value) => Value),
): next is (shown: Value) => Value => typeof next === 'function';

/**
 * Loads what a screen shows: whenever the screen comes to the front, and anew for each `key` (of which null loads
 * nothing). Late answers are dropped. What is shown stays when a later load fails; a first one that fails says so.
 * Without a connection it loads again by itself once there is one, and so it does when the answer to a change was lost:
 * the server may have made it all the same.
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
  useDoubt(isInFront && loaded.kind === 'ready' && !options.stays, async () => {
    const value = await load();
    if (latest.current === loaded) show(value);
  });
  return held;
}

/** For a list that comes page by page: nobody in its midst is taken back to its beginning by a lost answer. */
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
  /** The attempt that has been answered, and for which key. */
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
      // Much may have come: it is drawn in pieces, between which the page answers.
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

/** `stays` tells whether the user has stayed: who has left is shown no notice and taken to no other screen. */
interface Outcome<Answer> {
  /** What follows a success: a notice, another screen, a new load. */
  done?: (answer: Answer, stays: Visit) => void;
  /** In place of the notice with the error's text. */
  failed?: (error: unknown, stays: Visit) => void;
  /** After that: nobody can tell what was done, or an earlier press did it. The list that shows it is to be seen. */
  inDoubt?: (stays: Visit) => void;
}

type Work<Answer> = (stays: Visit) => Promise<Answer>;

const hasLeft: Visit = () => false;

/**
 * What is changed; for a setting, also to what: another value goes out in its turn, and the last one counts. The same
 * again does nothing while it is under way, nor does a second press on what creates, sends or pays.
 */
type Matter = string | { of: string; to: string };

/** Each matter that is being changed, and to what: the last wish, where others go out before it. */
type Changing = ReadonlyMap<string, string>;

const NONE: Changing = new Map();

/**
 * For items or controls that are changed by themselves, while the others can be changed too. They are sent at once, or
 * in turn where each change is built on the one before: the rows of a list that is saved whole (see `edit`), the
 * switches of one record. What would follow is dropped once the screen has gone or somebody else is signed in.
 *
 * A control shows what the server has confirmed and no copy, so that one whose saving failed stands where it stood.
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
          const answer = await work(stays);
          if (isWanted()) outcome.done?.(answer, stays);
        } catch (error) {
          if (getToken() !== session) return;
          // What is no more, or not allowed any longer, was taken away by somebody else.
          if (!isRefusal(error) || [403, 404].includes(error.status)) tellDoubt();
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

/** One change at a time: while it runs, others are refused, and `isChanging` disables the control. */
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

/** The same for several things of which only one may change at a time: `running` is the one that does. */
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
