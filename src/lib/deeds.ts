import { withoutOverrides } from '@/i18n/text';
import { ApiError } from './api-error';
import { state } from './store/state';
import { unclear } from './until-answered';

/**
 * How `once` recognises what a call has made when its answer was lost. Most calls are of one of the
 * kinds below.
 */
export interface Deed<Before, Made, Sent = unknown> {
  /**
   * Names the matter, as "payout" does, and never its content: with a typo corrected, it is still
   * the same payout. Calls that may run side by side need different names.
   */
  about: string;
  /**
   * Notes how things stand before the call. If this asks the server, it also shows that the server
   * can be reached.
   */
  before: () => Before | Promise<Before>;
  /**
   * Returns what the server has made of `sent`, or null if nothing was found. Returns an error if
   * it never will be made, throws if that can't be known. `isOwn`: this press has sent it, not an
   * earlier one.
   *
   * Also called after a refusal. If a colleague can bring about the same result, it proves nothing:
   * return `decided()`.
   */
  made: (before: Before, sent: readonly Sent[], isOwn: boolean) => Promise<Made | ApiError | null>;
  /**
   * `made` gives the current state, or brings it up to the latest input, so an earlier press's
   * result also answers this one.
   */
  corrects?: true;
  /** A second call would create or charge it again. */
  duplicates?: true;
  /**
   * A second call would charge it again: kept on the device, in case the app is closed before the
   * answer.
   */
  spends?: true;
  /** The user waits only a few seconds for it. */
  light?: true;
}

/** For calls that need no `before`: fails without a connection, so that nothing is sent. */
export const unlessCutOff = (look: () => Promise<unknown>) => async () => {
  if (!state().online) await look();
};

type Entries<Entry> = () => Promise<readonly (Entry & { id: string })[]>;

/** Spaces may come back changed, and names without their direction marks. */
const plain = (text: string | null | undefined) =>
  withoutOverrides(text ?? '')
    .replace(/\s+/g, ' ')
    .trim();
export const sameText = (one: string | null | undefined, other: string | null | undefined) =>
  plain(one) === plain(other);

/**
 * For a call that adds an entry to a list, to which others may add as well. The entry is recognised
 * by being new and by all that the list shows of it (`isIt`). If only other entries are new after
 * an earlier press, nobody can tell whether one of them is its result: the next press fails once
 * with "unclear", so that the user looks.
 */
export const addition = <Entry, Sent>(
  about: string,
  list: Entries<Entry>,
  isIt: (entry: Entry, sent: Sent) => boolean,
): Deed<string[], Entry & { id: string }, Sent> => ({
  about,
  duplicates: true,
  before: async () => (await list()).map(({ id }) => id),
  made: async (known, sent, isOwn) => {
    const added = (await list()).filter(({ id }) => !known.includes(id));
    const found = added.find((entry) => sent.some((one) => isIt(entry, one)));
    if (found) return found;
    if (!isOwn && added.length > 0) throw unclear();
    known.push(...added.map(({ id }) => id));
    return null;
  },
});

/**
 * The entry waited for a decision before the call and doesn't now: it was decided by the user or a
 * colleague.
 */
export const decided = () => new ApiError(404, 'decided');
export const isDecided = (error: unknown): boolean =>
  error instanceof ApiError && error.code === 'decided';
/** A colleague has decided it: before the call, or in another way than the call. */
export const decidedBefore = () => new ApiError(404, 'not_pending');

/**
 * For a decision after which an entry leaves its list. A colleague may have decided instead, so
 * this succeeds only if `isSo` finds what the decision was meant to bring about.
 */
export const decision = (
  what: string,
  id: string,
  list: Entries<unknown>,
  isSo: () => Promise<boolean> = () => Promise.resolve(false),
): Deed<boolean, true> => {
  const waits = async () => (await list()).some((entry) => entry.id === id);
  return {
    about: `${what} ${id}`,
    before: waits,
    made: async (waited) => {
      if (await waits()) return null;
      if (!waited) return decidedBefore();
      return (await isSo()) || decided();
    },
  };
};

/** For a call that sets a state. It succeeds once the state is reached, whoever has set it. */
export const becoming = <Made>(
  about: string,
  look: () => Promise<Made | ApiError | null>,
): Deed<unknown, Made> => ({ about, before: look, made: look, corrects: true });
