import { closeByEscape } from './escape';

/** Gives the page the whole screen, until the function that it gives is called. `onLeft`: the user has ended it. */
export function fillScreen(onLeft: () => void): () => void {
  const isFull = () => document.fullscreenElement !== null;
  const changed = () => {
    if (!isFull()) onLeft();
  };
  document.addEventListener('fullscreenchange', changed);
  const forget = closeByEscape(onLeft);
  // Where that is refused, as on some phones, the window is filled at least.
  document.documentElement.requestFullscreen?.().catch(() => undefined);
  return () => {
    document.removeEventListener('fullscreenchange', changed);
    forget();
    if (isFull()) document.exitFullscreen().catch(() => undefined);
  };
}
