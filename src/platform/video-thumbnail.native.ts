import { getThumbnailAsync } from 'expo-video-thumbnails';
import type { Picture } from './pictures';

/** One picture of a video, as a temporary file. */
export const videoFrame = (uri: string, atMs: number, quality: number): Promise<Picture> =>
  getThumbnailAsync(uri, { time: atMs, quality });
