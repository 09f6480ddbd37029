/*
 * Measures how rows of the chat list lay out Arabic and Latin writing side by side, in an English
 * and in an Arabic interface. The loop makes the same tests for both languages, with the expected
 * sides of the previews beside each. Every test puts its chats on the server, opens the list and
 * passes the functions at the end to evaluate. Those run in the page, where they compare the boxes
 * of letters, rows and pictures, since the text alone doesn't tell where it is drawn.
 */
import { expect, test } from '../app.mts';

test.use({ user: 'ann', textSize: 135 });

/**
 * The titles begin in one script and change to the other, once with an address in the middle. They
 * must stay too long for a line even in normal text, because the tests look for the dots.
 */
const TITLES = [
  'مجتمع المصورين الهواة في بلاد الشام وشمال أفريقيا والخليج The Photographers',
  'Amateur photographers of the Mediterranean and beyond جمعية المصورين الهواة',
  'تواصل مع الإدارة layla.haddad@example.org للاستفسار عن الاشتراكات الجديدة',
];

// Each preview is a sender, a text and the side where the sender should stand. In English the
// sender's script decides, so Sam is on the left even before Arabic text; in Arabic it is the
// right for all.
for (const [locale, previews] of [
  [
    'en',
    [
      ['Sam', 'أراكم', 'left'],
      ['Sam', '😂', 'left'],
      ['سلمى', 'Soon', 'right'],
    ],
  ],
  [
    'ar',
    [
      ['Sam', 'أراكم', 'right'],
      ['سلمى', '😂', 'right'],
      ['سلمى', 'Soon', 'right'],
    ],
  ],
] as const) {
  test.describe(`in the interface in "${locale}"`, () => {
    test.use({ locale });

    test('a long title starts beside its picture, and ends with a whole word', async ({
      page,
      server,
      open,
    }) => {
      for (const [i, title] of TITLES.entries()) {
        server.join(`chat${i}`, 'ann');
        server.chat(`chat${i}`, { title });
      }
      await open('/chats');
      for (const [i, title] of TITLES.entries()) {
        const row = page.locator(`#row-chat${i}`);
        // Finds only dots that are part of the text, perhaps with combining marks after them. Dots
        // drawn by a style sheet wouldn't match.
        const shown = row.getByText(/…\p{M}*$/u);
        await expect(shown).toBeVisible();
        // Removes the direction marks and the dots. The range also covers curly quotes and long
        // dashes, so a title in TITLES can't contain those.
        const words = (await shown.innerText()).replace(/[\u200e-\u2069]|…/g, '');
        // The added spaces catch a cut inside a word: "Amateur photogr " isn't in the title,
        // "Amateur photographers " is.
        expect(`${title} `).toContain(`${words} `);
        expect(title.startsWith(words)).toBe(true);
        expect(await shown.evaluate(isCutOff)).toBe(false);
        expect(await shown.evaluate(gapToPicture)).toBeLessThan(14);
      }
    });

    test.describe('in normal text', () => {
      test.use({ textSize: 100 });

      test('a long title fills its line', async ({ page, server, open }) => {
        for (const [i, title] of TITLES.entries()) {
          server.join(`chat${i}`, 'ann');
          server.chat(`chat${i}`, { title });
        }
        await open('/chats');
        for (const i of TITLES.keys()) {
          const shown = page.locator(`#row-chat${i}`).getByText(/…\p{M}*$/u);
          expect(await shown.evaluate(isCutOff)).toBe(false);
          expect(await shown.evaluate(restOfLine)).toBeLessThan(24);
        }
      });
    });

    test('a preview starts with its sender, a colon and a space', async ({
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
          // About the width of one space. A sender on the wrong side gives a negative distance and
          // fails as well.
          return width > 2 && width < 10;
        };
        await expect.poll(hasBlank, preview.join()).toBe(true);
      }
    });

    test('a sender’s name longer than the line ends in dots', async ({ page, server, open }) => {
      await page.setViewportSize({ width: 360, height: 740 });
      server.join('chat', 'ann');
      server.user('bob', { name: 'Maximiliana von Hohenlohe-Langenburg' });
      server.write('chat', 'bob', 'أراكم');
      await open('/chats');
      const shown = page.locator('#row-chat').getByText('Maximiliana');
      await expect(shown.last()).toHaveText(/…$/);
      expect(await shown.first().evaluate(isCutOff)).toBe(false);
    });
  });
}

/** The distance from the colon to the text, from the side where the sender should be. */
function blankAfterColon(row: HTMLElement, [name, text, side]: readonly [string, string, string]) {
  const walker = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  // Starts at the sender's name, so a colon earlier in the row, as in a time, isn't taken for the
  // one after the name.
  const preview = nodes.slice(nodes.findIndex(({ data }) => data.includes(name)));
  const [colon, words] = [':', text].map((part) => {
    const node = preview.find(({ data }) => data.includes(part))!;
    // A range measures just these letters, whereas the element around them may be wider.
    const range = document.createRange();
    range.setStart(node, node.data.indexOf(part));
    range.setEnd(node, node.data.indexOf(part) + part.length);
    return range.getBoundingClientRect();
  });
  // With the colon from 50 to 53 and the text from 58 to 90, the left side gives 58 - 53 = 5, and
  // the right side 50 - 90 = -40.
  return side === 'left' ? words!.left - colon!.right : colon!.left - words!.right;
}

const isCutOff = (text: HTMLElement) => {
  const frame = text.parentElement!;
  // Allows two points of extra height but none of extra width.
  return frame.scrollWidth > frame.clientWidth || frame.scrollHeight > frame.clientHeight + 2;
};

/** The room that the letters leave in their box, in points. */
function restOfLine(text: HTMLElement): number {
  const range = document.createRange();
  range.selectNodeContents(text);
  return text.parentElement!.clientWidth - range.getBoundingClientRect().width;
}

/** The gap between the picture and the nearest letter, in points. */
function gapToPicture(text: HTMLElement): number {
  const range = document.createRange();
  range.selectNodeContents(text);
  const words = range.getBoundingClientRect();
  const picture = text.closest('[role=button]')!.firstElementChild!.getBoundingClientRect();
  // The side of the picture decides which edges face each other. A picture from 16 to 64 and words
  // from 74 on give a gap of 10.
  return picture.left < words.left ? words.left - picture.right : picture.left - words.right;
}
