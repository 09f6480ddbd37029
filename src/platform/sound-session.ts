/**
 * Recordings and meetings have a phone's sound in common. Whatever one of them takes of it is given back when none is
 * left: an iPhone would silence the others with it.
 */
let users = 0;
const taken: (() => unknown)[] = [];

/** Answers how to let go; only the first time counts. */
export function shareSound(giveBack: () => unknown): () => Promise<void> {
  let isUsing = true;
  users += 1;
  return async () => {
    if (!isUsing) return;
    isUsing = false;
    users -= 1;
    taken.push(giveBack);
    if (users === 0) for (const give of taken.splice(0)) await give();
  };
}
