export interface Closing {
  close: () => void;
  /** Another screen may lie above it. */
  isInFront: () => boolean;
}

/** What lies above the screen and closes at the browser's back button, the topmost last. */
const closing: Closing[] = [];

// By `userInitiated` the app's own ways back are left alone.
window.navigation?.addEventListener('navigate', (event) => {
  const { navigationType, userInitiated, cancelable, destination } = event;
  if (navigationType !== 'traverse' || !userInitiated) return;
  const isBack = destination.index < (window.navigation.currentEntry?.index ?? 0);
  const inFront = closing.filter(({ isInFront }) => isInFront());
  if (isBack && cancelable && inFront.length > 0) {
    event.preventDefault();
    inFront.at(-1)?.close();
    return;
  }
  // Forward; or back again without a touch or a key in between, from which browsers let no page keep anybody.
  for (const { close } of inFront.toReversed()) close();
});

/** Has the back button close something instead of leaving the screen, until the function it gives is called. */
export function closeByBackButton(own: Closing): () => void {
  closing.push(own);
  return () => void closing.splice(closing.indexOf(own), 1);
}
