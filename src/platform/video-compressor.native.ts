import { deleteFile } from './files';
import type { VideoCompression, VideoShape } from './video-compressor';
import { videoFrame } from './video-thumbnail';

export type { VideoCompression, VideoShape };

export const canCompressVideo = true;

/** In percent. Each step is a call from the native side. */
const PROGRESS_STEP = 2;

const load = () => import('react-native-compressor');

/** Returns the address of a temporary file, or `uri` if the device left the video unchanged. */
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

/** Devices report the stored size, which is landscape even for videos recorded upright. */
async function isTurned(uri: string, stored: VideoShape): Promise<boolean> {
  const frame = await videoFrame(uri, 0, 0).catch(() => null);
  if (!frame) return false;
  deleteFile(frame.uri).catch(() => undefined);
  return frame.width < frame.height !== stored.width < stored.height;
}

export async function videoShape(uri: string): Promise<VideoShape> {
  const { getVideoMetaData } = await load();
  const stored: VideoShape = await getVideoMetaData(uri);
  const { width, height, duration } = stored;
  return (await isTurned(uri, stored))
    ? { width: height, height: width, duration }
    : { width, height, duration };
}
