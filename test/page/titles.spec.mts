import { expect, test } from './app.mts';

test.use({ user: 'ann', textSize: 135 });

for (const [locale, title, side] of [
  ['en', 'مجتمع المصورين الهواة في بلاد الشام وشمال أفريقيا والخليج', 'right'],
  ['ar', 'Amateur photographers of the Mediterranean and beyond', 'left'],
] as const) {
  test.describe(`in the interface in "${locale}"`, () => {
    test.use({ locale });

    // The browser sets the dots behind the last line that shows: outside of the box, if the line ends at its edge.
    test('a long title in the other script leaves room for its dots', async ({
      page,
      server,
      open,
    }) => {
      server.join('lobby', 'ann');
      server.chat('lobby', { title });
      await open('/chats');
      const text = page.getByText(title, { exact: true });
      await expect.poll(() => text.evaluate(farthestStart, side)).toBe(0);
    });
  });
}

/** How far from this edge of its box a line begins at most; nothing while there are no lines to be cut off. */
function farthestStart(text: HTMLElement, edge: 'left' | 'right'): number | undefined {
  const range = document.createRange();
  range.selectNodeContents(text);
  const box = text.getBoundingClientRect();
  const lines = new Map<number, number>();
  for (const part of range.getClientRects()) {
    const distance = Math.round(Math.abs(part[edge] - box[edge]));
    lines.set(part.top, Math.min(distance, lines.get(part.top) ?? Infinity));
  }
  return lines.size > 2 ? Math.max(...lines.values()) : undefined;
}
