/** Runs `work` once at a time. Calls during a run cause a single further run. It must not throw. */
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
