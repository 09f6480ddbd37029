/** Marks that keep words in order. They take no room, and the text that was to be drawn has none. */
const MARKS = /[\u200e\u200f\u2066-\u2069]/g;

/**
 * How much of a text the browser has laid out within its first lines, in the order of reading; null when that is all.
 * Only the page has such texts.
 */
export function wordsWithRoom(drawn: HTMLElement, lines: number, lineHeight: number) {
  if (drawn.offsetHeight <= lines * lineHeight + 1) return null;
  const parts: Text[] = [];
  const walker = document.createTreeWalker(drawn, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) parts.push(walker.currentNode as Text);
  const text = parts.map(({ data }) => data).join('');

  const end = drawn.getBoundingClientRect().top + lines * lineHeight;
  const range = document.createRange();
  /** Whether the letter stands below the last line that is seen. */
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
