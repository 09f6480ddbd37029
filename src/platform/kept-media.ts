/** The page keeps no media of its own: the browser's cache does that work. */
export const canKeepMedia = false;

export interface MediaWriter {
  write(chunk: Uint8Array): void;
  /** Ends writing and gives the file its final name. */
  finish(): void;
  /** Ends writing and deletes what was written. */
  abandon(): void;
}

const none = (): never => {
  throw new Error('no_kept_media');
};

export const keptMediaUri = (_name: string): string | null => null;
export const keptMediaNames = (): string[] => [];
export const deleteKeptMedia = (_name: string): void => undefined;
export const deleteAllKeptMedia = (): void => undefined;
export const writeKeptMedia = (_name: string): MediaWriter => none();
