/** How long a text may wait for its font. */
const PATIENCE_MS = 12_000;

/** ... and for letters that the interface itself has none of. From an earlier visit, they are there by then. */
const OTHERS_MS = 150;

type Files = [family: string, file: unknown][];

let loading: Promise<unknown> | undefined;
let isSettled = false;

/** Whether the fonts have been loaded, as far as they can be. */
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

/** The Arabic letters leave a weak line to what the first picture waits for, until it is known who needs them. */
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
 * Loads the fonts, once in a run. It never fails: a text in another font is better than none. `isArabic`: whether the
 * interface is, where the device's own language doesn't say so already.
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
