/** As Chromium does when a line breaks that was used before: a call is sent again, and nobody hears of the first. */
export function repeatAsBrowsersDo(): void {
  const { fetch } = globalThis;
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation((...call) => fetch(...call).catch(() => fetch(...call)));
}
