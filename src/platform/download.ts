/** Downloads files. A transfer that breaks off leaves no partial file. */
import { copyFile, fileSize } from './files';

export type Headers = Record<string, string> | undefined;

const fileIn = (folder: string, name: string) => `${folder.replace(/\/*$/, '')}/${name}`;

/** For a file that is used once, until `deleteFile`. The page keeps it only in memory. */
export async function downloadToPlay(
  url: string,
  _folder: string,
  _name: string,
  headers?: Headers,
): Promise<string> {
  const response = await fetch(url, { headers });
  if (!response.ok) throw new Error(`download_failed_${response.status}`);
  return URL.createObjectURL(await response.blob());
}

/** Downloads into a folder, created if missing, and returns the file's address. */
export async function downloadFile(
  url: string,
  folder: string,
  name: string,
  headers?: Headers,
): Promise<string> {
  const address = await downloadToPlay(url, folder, name, headers);
  try {
    return await copyFile(address, folder, name);
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** The address of an earlier download; null if it is missing or empty. */
export async function findDownload(folder: string, name: string): Promise<string | null> {
  const uri = fileIn(folder, name);
  return (await fileSize(uri)) > 0 ? uri : null;
}
