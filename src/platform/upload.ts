import { readFile } from './files';

export interface Upload {
  /** The address of a local file. */
  file: string;
  method: 'POST' | 'PUT';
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

/** Browsers never time out a dead connection. Phones do, after the same time. */
const LONGEST_STANDSTILL_MS = 60_000;

/** Sends a file's raw bytes. Rejects if no response arrives. */
export async function uploadBytes(upload: Upload): Promise<UploadOutcome> {
  const { signal } = upload;
  const bytes = await readFile(upload.file);
  signal?.throwIfAborted();
  const request = new XMLHttpRequest(); // the only one that reports progress
  const stop = () => request.abort();
  let standstill: ReturnType<typeof setTimeout> | undefined;
  const moved = () => {
    clearTimeout(standstill);
    standstill = setTimeout(stop, LONGEST_STANDSTILL_MS);
  };
  try {
    return await new Promise((resolve, reject) => {
      request.open(upload.method, upload.url);
      for (const [name, value] of Object.entries(upload.headers))
        request.setRequestHeader(name, value);
      request.upload.onprogress = (event) => {
        moved();
        if (event.lengthComputable) upload.onProgress?.(event.loaded / event.total);
      };
      request.onload = () => resolve({ status: request.status, body: request.responseText });
      request.onerror = () => reject(new Error('upload_interrupted'));
      request.onabort = () => reject(signal?.reason ?? new Error('upload_interrupted'));
      signal?.addEventListener('abort', stop, { once: true });
      moved();
      request.send(bytes);
    });
  } finally {
    clearTimeout(standstill);
    signal?.removeEventListener('abort', stop);
  }
}
