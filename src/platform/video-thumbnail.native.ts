import { getThumbnailAsync } from 'expo-video-thumbnails';
import type { Picture } from './pictures';

/** Saves one frame of a video to a temporary file. */
export const videoFrame = (uri: string, atMs: number, quality: number): Promise<Picture> =>
  getThumbnailAsync(uri, { time: atMs, quality });
