import { withoutOverrides } from '@/i18n/text';
import { ApiError } from './api-error';
import { state } from './store/state';
import { unclear } from './until-heard';

/** What `once` does, and how it is recognised when its answer was lost. Most are of one of the kinds below. */
export interface Deed<Before, Made, Sent = unknown> {
  /**
   * Names the matter and never its content, as "payout" does: whoever corrects a letter still means the same. What may
   * be done side by side needs names of its own.
   */
  about: string;
  /** How things stand before the call. What this asks of the server also shows that it can be reached. */
  before: () => Before | Promise<Before>;
  /**
   * What the server has made since of what was `sent`, or null. An error that is given back is why it never will be
   * made; one that is thrown, that it can't be told. `isOwn`: this press has sent it, and not an earlier one.
   */
  made: (before: Before, sent: readonly Sent[], isOwn: boolean) => Promise<Made | ApiError | null>;
  /** `made` tells what is so by now, or brings it to what is written by now: that also answers a later press. */
  corrects?: true;
  /** Sent again, it costs money once more or stands there twice. */
  twice?: true;
  /** Sent again, it costs money once more: remembered on the device for whoever starts the app anew in the midst of it. */
  spends?: true;
  /** Nobody is held for long by it. */
  light?: true;
}

/** For `before`, where the call itself tells what was: without a connection the look fails, and nothing sets out. */
export const unlessCutOff = (look: () => Promise<unknown>) => async () => {
  if (!state().online) await look();
};

type Entries<Entry> = () => Promise<readonly (Entry & { id: string })[]>;

/** Spaces may come back changed, and names without marks that would turn them around. */
const plain = (text: string | null | undefined) =>
  withoutOverrides(text ?? '')
    .replace(/\s+/g, ' ')
    .trim();
export const sameText = (one: string | null | undefined, other: string | null | undefined) =>
  plain(one) === plain(other);

/**
 * A deed that adds an entry to a list, to which others add as well. It is known by being new there and by all that the
 * list shows (`isIt`). When an earlier press was in doubt and all that is new is otherwise, only the user can tell whose
 * it is: they are stopped once.
 */
export const addition = <Entry, Sent>(
  about: string,
  list: Entries<Entry>,
  isIt: (entry: Entry, sent: Sent) => boolean,
): Deed<string[], Entry & { id: string }, Sent> => ({
  about,
  twice: true,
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

/** What waited for a decision has left its list since: nobody can tell whose decision that was. */
export const decided = () => new ApiError(404, 'decided');
export const isDecided = (error: unknown): boolean =>
  error instanceof ApiError && error.code === 'decided';
/** It had been decided already, or otherwise. */
export const decidedBefore = () => new ApiError(404, 'not_pending');

/**
 * A decision after which an entry has left its list. Somebody else may have decided otherwise: that it was this decision
 * is told only where `isSo` sees its outcome.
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

/** A deed after which something is so. Its user wants to hear that it is, whoever has brought it about. */
export const becoming = <Made>(
  about: string,
  look: () => Promise<Made | ApiError | null>,
): Deed<unknown, Made> => ({ about, before: look, made: look, corrects: true });
