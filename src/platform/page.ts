/** What only a page has: an address that the user may type, and a document around the app. */

/** Replaces the address with that of its screen, before the router reads it. */
export function rewriteAddress(rewrite: (address: string) => string): void {
  const { pathname, search } = window.location;
  const found = pathname + search;
  const address = rewrite(found);
  if (address !== found) window.history.replaceState(null, '', address);
}

/** For screen readers, hyphenation and the browser's translator. */
export const nameLanguage = (language: string): void => {
  document.documentElement.lang = language;
};

/** The app's own name, as index.html has it. */
const appName = document.title;

/**
 * Shows the screen's name in the title, until another screen does or the returned function runs.
 */
export function titlePage(screen: string): () => void {
  const title = `${screen} · ${appName}`;
  document.title = title;
  return () => {
    if (document.title === title) document.title = appName;
  };
}

/** The theme that index.html applies at the next visit; absent if it follows the device. */
const THEME_KEY = 'theme';

/** Colours the area behind the app, with its scroll bars and input menus. */
export function colourBehindApp(background: string, isDark: boolean, follows: 'system' | 'app') {
  const { style } = document.documentElement;
  style.backgroundColor = background;
  style.colorScheme = isDark ? 'dark' : 'light';
  try {
    if (follows === 'system') localStorage.removeItem(THEME_KEY);
    else localStorage.setItem(THEME_KEY, isDark ? 'dark' : 'light');
  } catch {
    // the next visit begins in the device's colours
  }
}

/** After a sign-out the next visit begins in the device's colours, as the app does. */
export function forgetColours(): void {
  try {
    localStorage.removeItem(THEME_KEY);
  } catch {
    // nothing was kept
  }
}

/** Whether the user has a mouse, or another device that can hover. */
export const hasMouse = (): boolean => window.matchMedia('(hover: hover)').matches;

/** Makes the browser ask before it closes the tab, while `isNeeded` returns true. */
export function askBeforeClosing(isNeeded: () => boolean): void {
  window.addEventListener('beforeunload', (event) => {
    if (isNeeded()) event.preventDefault();
  });
}
