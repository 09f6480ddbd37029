import { readFile } from './files';

export interface Upload {
  /** The address of a local file. */
  file: string;
  url: string;
  headers: Record<string, string>;
  /** Called with the part sent, from 0 to 1. */
  onProgress?: (part: number) => void;
  signal?: AbortSignal;
}

export interface UploadOutcome {
  status: number;
  body: string;
}

/** Sends a file's raw bytes; rejects when no answer came. */
export async function uploadBytes(upload: Upload): Promise<UploadOutcome> {
  const bytes = await readFile(upload.file);
  upload.signal?.throwIfAborted();
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest(); // the only one that reports progress
    request.open('POST', upload.url);
    for (const [name, value] of Object.entries(upload.headers))
      request.setRequestHeader(name, value);
    request.upload.onprogress = (event) => {
      if (event.lengthComputable) upload.onProgress?.(event.loaded / event.total);
    };
    request.onload = () => resolve({ status: request.status, body: request.responseText });
    request.onerror = () => reject(new Error('upload_interrupted'));
    request.onabort = () => reject(upload.signal?.reason ?? new Error('upload_aborted'));
    upload.signal?.addEventListener('abort', () => request.abort(), { once: true });
    request.send(bytes);
  });
}
