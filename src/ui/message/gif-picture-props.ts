/*
 * Props for showing a GIF from a `usePicture` result that is passed in.
 */
import type { usePicture } from './use-picture';

export interface GifPictureProps {
  picture: ReturnType<typeof usePicture>;
  isPlaying: boolean;
  fit: 'cover' | 'contain';
}
