/**
 * What a second call does if the first one's answer was lost, and so how the app repeats it:
 * - "until answered": changes nothing more, as with deletions and switches. At most, the server
 *   refuses it because nothing is left to do. `carryOut` (lib/carry-out) repeats these calls.
 * - "freely": saves the same again. Forms that are saved whole are read again before each try,
 *   since others may have changed them: see `insist` (lib/carry-out).
 * - "with its id": the server recognises the repeat by the id that the app has chosen.
 * - "after a look": does it twice, or is refused although the first call worked. `once`
 *   (lib/doubt) finds out what became of the first call before it sends another.
 */
export type Repeat = 'until answered' | 'freely' | 'with its id' | 'after a look';

/** The answer tells only that the call was done. Any other content can't be read. */
export type Done = undefined;

/** An empty body that must be sent. */
export type EmptyBody = Record<string, never>;

/** A boolean that the server may send as 1 or 0. On phones, rendering `0 && …` crashes the app. */
export type YesNo = boolean | 0 | 1;
