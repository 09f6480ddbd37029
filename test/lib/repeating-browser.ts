/** Repeats a failed call unseen by the app, as Chromium does when a reused connection breaks. */
export function repeatAsBrowsersDo(): void {
  const { fetch } = globalThis;
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation((...call) => fetch(...call).catch(() => fetch(...call)));
}
