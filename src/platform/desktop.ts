/** What the desktop shell offers to the page it hosts. */
export interface DesktopBridge {
  /** Asks to be linked to an account: one named by an address and its code, or one whose phone will be told a code. */
  beginLink?(email: string | null, code: string | null, language: string): Promise<unknown>;
  pollLink?(id: string, language: string): Promise<unknown>;
  closeLink?(): Promise<unknown>;
  device?(): Promise<Record<string, unknown>> | Record<string, unknown>;
  notify?(title: string, body: string, path: string): Promise<unknown> | void;
  clearNotices?(): Promise<unknown> | void;
  clearStreams?(): Promise<unknown> | void;
}

/** The desktop shell's bridge; absent on phones and in a plain browser. */
export const desktop: DesktopBridge | undefined =
  typeof window === 'undefined'
    ? undefined
    : (window as { kelvorDesktop?: DesktopBridge }).kelvorDesktop;

export const isDesktop = desktop !== undefined;

/** Inside the shell, calls and media of the API go through its own scheme. */
export const desktopRequestUrl = (url: string, base: string): string =>
  isDesktop && url.startsWith(base + '/')
    ? 'kelvor-app://desktop/__api' + url.slice(base.length)
    : url;
