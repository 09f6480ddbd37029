/**
 * Recordings and meetings share a phone's audio session. It is released only when the last one
 * ends, since an iPhone would silence the others.
 */
let users = 0;
const taken: (() => unknown)[] = [];

/** Returns the function that ends this use. Later calls do nothing. */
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
