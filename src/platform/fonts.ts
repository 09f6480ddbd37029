/** How long text waits for its font. */
const PATIENCE_MS = 12_000;

/** How long text waits for Arabic fonts in other interface languages. Cached fonts load in time. */
const OTHERS_MS = 150;

type Files = [family: string, file: unknown][];

let loading: Promise<unknown> | undefined;
let isSettled = false;

/** Whether loading the fonts has ended, even if some failed. */
export const areFontsSettled = (): boolean => isSettled;

const after = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const loadAll = (files: Files) =>
  Promise.allSettled(
    files.map(([family, file]) => {
      const font = new FontFace(family, `url(${String(file)})`);
      document.fonts.add(font);
      return font.load();
    }),
  );

/** Loads the Arabic fonts last: on a slow connection, the first screen's other files come first. */
async function loadArabicLater(files: Files, isArabic: () => Promise<boolean>): Promise<void> {
  const isOfArabic = ([family]: Files[number]) => family.includes('Arabic');
  await loadAll(files.filter((one) => !isOfArabic(one)));
  const isNeeded = await isArabic().catch(() => false);
  await Promise.race([
    loadAll(files.filter(isOfArabic)),
    after(isNeeded ? PATIENCE_MS : OTHERS_MS),
  ]);
}

/**
 * Loads the fonts once. Never fails: text in another font is better than none. `isArabic` tells
 * whether the interface is Arabic, if the device's language doesn't already.
 */
export async function loadFonts(
  files: Record<string, unknown>,
  isArabic?: () => Promise<boolean>,
): Promise<void> {
  const all = Object.entries(files);
  loading ??= Promise.race([
    isArabic ? loadArabicLater(all, isArabic) : loadAll(all),
    after(PATIENCE_MS),
  ]);
  await loading;
  isSettled = true;
}
