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
  /** Seconds. */
  duration: number;
}

/** A page sends videos as they are. */
export const canCompressVideo = false;

export const compressVideo = async (uri: string, _how: VideoCompression): Promise<string> => uri;

export const videoShape = async (_uri: string): Promise<VideoShape> => ({
  width: 0,
  height: 0,
  duration: 0,
});
