import { expect, test } from '../app.mts';

test.use({ user: 'ann', textSize: 135 });

for (const [locale, title, side, previews] of [
  [
    'en',
    'مجتمع المصورين الهواة في بلاد الشام وشمال أفريقيا والخليج',
    'right',
    [
      ['Sam', 'أراكم', 'left'],
      ['Sam', '😂', 'left'],
      ['سلمى', 'Soon', 'right'],
    ],
  ],
  [
    'ar',
    'Amateur photographers of the Mediterranean and beyond',
    'left',
    [
      ['Sam', 'أراكم', 'right'],
      ['سلمى', '😂', 'right'],
      ['سلمى', 'Soon', 'right'],
    ],
  ],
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

    test('a preview begins with its sender, a colon and a blank', async ({
      page,
      server,
      open,
    }) => {
      for (const [i, [name, text]] of previews.entries()) {
        server.join(`chat${i}`, 'ann');
        server.user(`writer${i}`, { name });
        server.write(`chat${i}`, `writer${i}`, text);
      }
      await open('/chats');
      for (const [i, preview] of previews.entries()) {
        const row = page.getByRole('button', { name: `chat${i}` });
        const hasBlank = async () => {
          const width = await row.evaluate(blankAfterColon, preview);
          return width > 2 && width < 10;
        };
        await expect.poll(hasBlank, preview.join()).toBe(true);
      }
    });
  });
}

/** How far behind the colon the text begins, read from the side where the sender should stand. */
function blankAfterColon(row: HTMLElement, [name, text, side]: readonly [string, string, string]) {
  const walker = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  const preview = nodes.slice(nodes.findIndex(({ data }) => data.includes(name)));
  const [colon, words] = [':', text].map((part) => {
    const node = preview.find(({ data }) => data.includes(part))!;
    const range = document.createRange();
    range.setStart(node, node.data.indexOf(part));
    range.setEnd(node, node.data.indexOf(part) + part.length);
    return range.getBoundingClientRect();
  });
  return side === 'left' ? words!.left - colon!.right : colon!.left - words!.right;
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
