import { shownAddress } from './files';
import { jpegOf, type Picture } from './pictures';

/** Some browsers never report that they can't play a video. */
const PATIENCE_MS = 10_000;

const next = (video: HTMLVideoElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    const fail = () => reject(new Error('video_not_readable'));
    video.addEventListener(event, () => resolve(), { once: true });
    video.addEventListener('error', fail, { once: true });
    setTimeout(fail, PATIENCE_MS);
  });

/** Opens a video without showing it. */
export async function withVideo<Seen>(
  uri: string,
  see: (video: HTMLVideoElement) => Seen | Promise<Seen>,
): Promise<Seen> {
  const address = await shownAddress(uri);
  const video = document.createElement('video');
  Object.assign(video, { muted: true, playsInline: true, preload: 'auto' });
  try {
    const loaded = next(video, 'loadeddata');
    video.src = address;
    await loaded;
    return await see(video);
  } finally {
    video.removeAttribute('src');
    video.load(); // releases the file
  }
}

/** Saves one frame of a video to a temporary file. */
export const videoFrame = (uri: string, atMs: number, quality: number): Promise<Picture> =>
  withVideo(uri, async (video) => {
    const sought = next(video, 'seeked');
    video.currentTime = atMs / 1000;
    await sought;
    return jpegOf(video, quality, { width: video.videoWidth, height: video.videoHeight });
  });
