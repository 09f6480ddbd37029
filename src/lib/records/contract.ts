/**
 * What becomes of a changing call that is sent again because its answer was lost:
 * - "until answered": nothing more than the first time; at most it is refused, since nothing is left to do. It is done by
 *   one press and stays done, as deleting or turning a switch, so it goes out through `carryOut` (lib/carry-out), which
 *   repeats it until there is an answer.
 * - "freely": the same happens once more. What is saved whole isn't repeated as it is, for others may have changed it
 *   since: `insist` (lib/carry-out) has it read anew each time.
 * - "with its id": the id that the app has given it tells the server that it is the same.
 * - "after a look": the server would do it twice, or a refusal would hide that it was done. Such a call goes out through
 *   `once` (lib/doubt), which finds out what became of the first before it sends another.
 */
export type Repeat = 'until answered' | 'freely' | 'with its id' | 'after a look';

/** That it was done is all there is to hear: whatever else the server says of it, nobody can read. */
export type Done = undefined;

/** A body that says nothing, but has to be there. */
export type EmptyBody = Record<string, never>;

/** A yes or no that the server may write as 1 or 0. On phones, a 0 in front of `&&` ends the app. */
export type YesNo = boolean | 0 | 1;
