/** The browser's share sheet. Without one, files are downloaded and texts go to the clipboard. */
import { readFile } from './files';

export interface SharedFile {
  uri: string;
  mime?: string;
  /** The sheet's heading. */
  title: string;
}

/** How long a browser may take to read a file that it saves. */
const SAVED_WITHIN_MS = 60_000;

const nameOf = (uri: string) => uri.slice(uri.lastIndexOf('/') + 1);

const isClosedByUser = (error: unknown) =>
  error instanceof DOMException && error.name === 'AbortError';

export async function saveToDownloads(uri: string, name = nameOf(uri)): Promise<void> {
  const file = await readFile(uri);
  // Copies the file, which may be deleted before the browser has read it.
  const copy = await new Response(file.stream()).blob();
  const link = document.createElement('a');
  link.href = URL.createObjectURL(copy);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), SAVED_WITHIN_MS);
}

/** Whether there is a sheet that takes files. */
export const canShareFiles = async (): Promise<boolean> => typeof navigator.canShare === 'function';

export async function shareFile({ uri, mime, title }: SharedFile): Promise<void> {
  const bytes = await readFile(uri);
  const content = { title, files: [new File([bytes], nameOf(uri), { type: mime ?? bytes.type })] };
  if (!navigator.canShare?.(content)) return saveToDownloads(uri);
  await navigator.share(content).catch((error) => {
    if (!isClosedByUser(error)) throw error;
  });
}

/** Returns where the text went. */
export async function shareText(text: string): Promise<'sheet' | 'clipboard'> {
  if (typeof navigator.share !== 'function') {
    await navigator.clipboard.writeText(text);
    return 'clipboard';
  }
  await navigator.share({ text }).catch((error) => {
    if (!isClosedByUser(error)) throw error;
  });
  return 'sheet';
}
