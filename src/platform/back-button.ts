/** What lies above the screen and closes at the browser's back button, the topmost last. */
const closing: (() => void)[] = [];

// By `userInitiated` the app's own ways back are left alone.
window.navigation?.addEventListener('navigate', (event) => {
  const { navigationType, userInitiated, cancelable, destination } = event;
  if (navigationType !== 'traverse' || !userInitiated) return;
  const isBack = destination.index < (window.navigation.currentEntry?.index ?? 0);
  if (isBack && cancelable && closing.length > 0) {
    event.preventDefault();
    closing.at(-1)?.();
    return;
  }
  // Forward; or back again without a touch or a key in between, from which browsers let no page keep anybody.
  for (const close of closing.toReversed()) close();
});

/** Has the back button close something instead of leaving the screen, until the function it gives is called. */
export function closeByBackButton(close: () => void): () => void {
  closing.push(close);
  return () => void closing.splice(closing.indexOf(close), 1);
}
