/** What the desktop shell offers to the page it hosts. */
export interface DesktopBridge {
  /**
   * Starts linking to an account: by email and code, or by a code to type on the account's phone.
   */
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

/** In the shell, API requests and media use its own scheme. */
export const desktopRequestUrl = (url: string, base: string): string =>
  isDesktop && url.startsWith(base + '/')
    ? 'kelvor-app://desktop/__api' + url.slice(base.length)
    : url;
