/** Invisible marks that keep words in order. The caller's text has none. */
const MARKS = /[\u200e\u200f\u2066-\u2069]/g;

/**
 * The part of a text that the browser has laid out in its first lines, in reading order. Null if
 * that is all of it. For the page only.
 */
export function wordsWithRoom(drawn: HTMLElement, lines: number, lineHeight: number) {
  if (drawn.offsetHeight <= lines * lineHeight + 1) return null;
  const parts: Text[] = [];
  const walker = document.createTreeWalker(drawn, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) parts.push(walker.currentNode as Text);
  const text = parts.map(({ data }) => data).join('');

  const end = drawn.getBoundingClientRect().top + lines * lineHeight;
  const range = document.createRange();
  /** Whether the letter is below the last visible line. */
  const isBelow = (index: number): boolean => {
    let offset = index;
    const part = parts.find(({ length }) => offset < length || ((offset -= length), false));
    if (!part) return true;
    range.setStart(part, offset);
    range.setEnd(part, offset + 1);
    const [place] = range.getClientRects();
    return place ? (place.top + place.bottom) / 2 > end : isBelow(index + 1);
  };
  let [seen, unseen] = [0, text.length];
  while (unseen - seen > 1) {
    const middle = (seen + unseen) >> 1;
    if (isBelow(middle)) unseen = middle;
    else seen = middle;
  }
  return text.slice(0, unseen).replace(MARKS, '');
}
