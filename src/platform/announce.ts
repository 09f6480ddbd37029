/** Waits for closing windows to disappear: the region would go with them. */
const SETTLED_MS = 300;
/** Screen readers notice a region only if it was there, empty, for a moment. */
const NOTICED_MS = 100;
const FORGOTTEN_MS = 5_000;

// At the top: at the end it would make the page higher than the screen.
const unseen = 'position:absolute;top:0;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';

let region: { frame: HTMLElement; words: HTMLElement } | undefined;

/**
 * The announced text exists in the page a second time. A closed shadow root hides it from
 * everything but screen readers.
 */
function makeRegion() {
  const frame = document.createElement('div');
  const words = document.createElement('div');
  frame.style.cssText = unseen;
  words.setAttribute('aria-live', 'polite');
  frame.attachShadow({ mode: 'closed' }).append(words);
  return { frame, words };
}

/** Screen readers ignore everything outside an open modal window. */
const listenedTo = () =>
  [...document.querySelectorAll('[aria-modal="true"]')].at(-1) ?? document.body;

/** Has screen readers say the text once, after what they are saying now. */
export function announce(text: string): void {
  setTimeout(() => {
    region ??= makeRegion();
    const { frame, words } = region;
    const place = listenedTo();
    if (frame.parentElement !== place) place.append(frame);
    setTimeout(() => {
      const said = document.createElement('div');
      said.textContent = text;
      words.append(said);
      setTimeout(() => said.remove(), FORGOTTEN_MS);
    }, NOTICED_MS);
  }, SETTLED_MS);
}
