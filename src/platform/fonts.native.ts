import { type FontSource, loadAsync } from 'expo-font';

let loading: Promise<unknown> | undefined;
let isSettled = false;

/** Whether loading the fonts has ended, even if some failed. */
export const areFontsSettled = (): boolean => isSettled;

/** Loads the fonts once. Never fails: text in another font is better than none. */
export async function loadFonts(files: Record<string, FontSource>): Promise<void> {
  loading ??= Promise.allSettled(
    Object.entries(files).map(([family, file]) => loadAsync(family, file)),
  );
  await loading;
  isSettled = true;
}
