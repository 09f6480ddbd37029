/** Runs `happen` between the server's next answer to `path` and its arrival in the app. */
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
