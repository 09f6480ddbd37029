import { closeByEscape } from './escape';

/**
 * Shows the page in full screen until the returned function is called. `onLeft` is called when the
 * user ends it.
 */
export function fillScreen(onLeft: () => void): () => void {
  const isFull = () => document.fullscreenElement !== null;
  const changed = () => {
    if (!isFull()) onLeft();
  };
  document.addEventListener('fullscreenchange', changed);
  const forget = closeByEscape(onLeft);
  // If this is refused, as on some phones, the video still fills the window.
  document.documentElement.requestFullscreen?.().catch(() => undefined);
  return () => {
    document.removeEventListener('fullscreenchange', changed);
    forget();
    if (isFull()) document.exitFullscreen().catch(() => undefined);
  };
}
