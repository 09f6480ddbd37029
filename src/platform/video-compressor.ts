import { withVideo } from './video-thumbnail';

export interface VideoCompression {
  /** The longest side, in pixels. */
  maxSide: number;
  /** Bits per second, without the sound. */
  bitrate: number;
  /** Called with the part done, from 0 to 1. */
  onProgress: (part: number) => void;
  signal: AbortSignal;
}

export interface VideoShape {
  width: number;
  height: number;
  /** Seconds; 0 when the file doesn't say. */
  duration: number;
}

/** A page sends videos as they are. */
export const canCompressVideo = false;

export const compressVideo = async (uri: string, _how: VideoCompression): Promise<string> => uri;

export const videoShape = (uri: string): Promise<VideoShape> =>
  withVideo(uri, ({ videoWidth, videoHeight, duration }) => ({
    width: videoWidth,
    height: videoHeight,
    duration: Number.isFinite(duration) ? duration : 0,
  }));
