/**
 * Work that never runs twice at once: however often it is asked for while it runs, it then runs once more. It must
 * not fail.
 */
export function oneAtATime(work: () => Promise<void>): () => Promise<void> {
  let asked = 0;
  let isRunning = false;
  return async () => {
    asked += 1;
    if (isRunning) return;
    isRunning = true;
    for (let answered = 0; answered < asked;) {
      answered = asked;
      await work();
    }
    isRunning = false;
  };
}
