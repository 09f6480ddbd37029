export interface Closing {
  close: () => void;
  /** False while another screen covers it. */
  isInFront: () => boolean;
}

/** What the browser's back button closes, the topmost last. */
const closing: Closing[] = [];

// `userInitiated` excludes the app's own navigation.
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
  // Forward, or back again without a press in between, which a page can't prevent.
  for (const { close } of inFront.toReversed()) close();
});

/** The back button closes this, not the screen, until the returned function is called. */
export function closeByBackButton(own: Closing): () => void {
  closing.push(own);
  return () => void closing.splice(closing.indexOf(own), 1);
}
