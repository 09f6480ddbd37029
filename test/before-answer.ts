/**
 * Runs `happen` after the server has answered the next call to `path`, but before the app gets the
 * answer.
 */
export function beforeAnswer(path: string, happen: () => unknown): void {
  const ask = globalThis.fetch;
  const spy = jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const isNext = (url as string).includes(path);
    if (isNext) spy.mockRestore();
    const answer = await ask(url, init);
    if (isNext) await happen();
    return answer;
  });
}
