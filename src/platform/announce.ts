/** By then a window that was closing has gone, and takes nothing with it that is still to be said. */
const SETTLED_MS = 300;
/** A region is heard only when it was there, empty, for a moment. */
const NOTICED_MS = 100;
const FORGOTTEN_MS = 5_000;

// At the top: below everything else it would make the page higher than the screen.
const unseen = 'position:absolute;top:0;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';

let region: { frame: HTMLElement; words: HTMLElement } | undefined;

/** What is said stands in the page a second time. In a closed frame nothing but screen readers finds it there. */
function makeRegion() {
  const frame = document.createElement('div');
  const words = document.createElement('div');
  frame.style.cssText = unseen;
  words.setAttribute('aria-live', 'polite');
  frame.attachShadow({ mode: 'closed' }).append(words);
  return { frame, words };
}

/** Where screen readers listen: nothing outside of an open window is heard. */
const listenedTo = () =>
  [...document.querySelectorAll('[aria-modal="true"]')].at(-1) ?? document.body;

/** Has a screen reader say the text, once and politely: after what it is saying now. */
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
