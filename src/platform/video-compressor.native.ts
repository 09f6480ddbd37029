import type { VideoCompression, VideoShape } from './video-compressor';

export type { VideoCompression, VideoShape };

export const canCompressVideo = true;

/** In steps of so many percent; every step crosses from the native side. */
const PROGRESS_STEP = 2;

const load = () => import('react-native-compressor');

/** Gives the address of a temporary file; the given one when the device left the video as it is. */
export async function compressVideo(
  uri: string,
  { maxSide, bitrate, onProgress, signal }: VideoCompression,
): Promise<string> {
  const { Video } = await load();
  if (signal.aborted) throw new Error('compression_aborted');
  let running: string | undefined;
  const cancel = () => {
    if (running !== undefined) Video.cancelCompression(running);
  };
  signal.addEventListener('abort', cancel, { once: true });
  try {
    return await Video.compress(
      uri,
      {
        compressionMethod: 'manual',
        maxSize: maxSide,
        bitrate,
        progressDivider: PROGRESS_STEP,
        getCancellationId: (id) => {
          running = id;
        },
      },
      onProgress,
    );
  } finally {
    signal.removeEventListener('abort', cancel);
  }
}

export async function videoShape(uri: string): Promise<VideoShape> {
  const { getVideoMetaData } = await load();
  return getVideoMetaData(uri);
}
