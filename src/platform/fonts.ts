/** How long a text may wait for its font. */
const PATIENCE_MS = 12_000;

let loading: Promise<unknown> | undefined;
let isSettled = false;

/** Whether the fonts have been loaded, as far as they can be. */
export const areFontsSettled = (): boolean => isSettled;

/** Loads the fonts, once in a run. It never fails: a text in another font is better than none. */
export async function loadFonts(files: Record<string, unknown>): Promise<void> {
  loading ??= Promise.race([
    Promise.allSettled(
      Object.entries(files).map(([family, file]) => {
        const font = new FontFace(family, `url(${String(file)})`);
        document.fonts.add(font);
        return font.load();
      }),
    ),
    new Promise((resolve) => setTimeout(resolve, PATIENCE_MS)),
  ]);
  await loading;
  isSettled = true;
}
