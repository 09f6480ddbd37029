import { type FontSource, loadAsync } from 'expo-font';

let loading: Promise<unknown> | undefined;
let isSettled = false;

/** Whether the fonts have been loaded, as far as they can be. */
export const areFontsSettled = (): boolean => isSettled;

/** Loads the fonts, once in a run. It never fails: a text in another font is better than none. */
export async function loadFonts(files: Record<string, FontSource>): Promise<void> {
  loading ??= Promise.allSettled(
    Object.entries(files).map(([family, file]) => loadAsync(family, file)),
  );
  await loading;
  isSettled = true;
}
