/*
 * Uploads a local file as the raw request body and returns the response's status and text.
 */
import { File, UploadType } from 'expo-file-system';
import type { Upload, UploadOutcome } from './upload';

export type { Upload, UploadOutcome };

/** Sends a file's raw bytes. Rejects if no response arrives. */
export async function uploadBytes(upload: Upload): Promise<UploadOutcome> {
  const { onProgress } = upload;
  // With 50 of 200 bytes sent, `onProgress` gets 0.25. A total that isn't positive gives 0 instead
  // of a division.
  const result = await new File(upload.file).upload(upload.url, {
    httpMethod: upload.method,
    uploadType: UploadType.BINARY_CONTENT,
    sessionType: 'foreground',
    headers: upload.headers,
    signal: upload.signal,
    onProgress:
      onProgress &&
      (({ bytesSent, totalBytes }) => onProgress(totalBytes > 0 ? bytesSent / totalBytes : 0)),
  });
  return { status: result.status, body: result.body };
}
