import type { ImageProps } from 'expo-image';
import { use } from 'react';
import { useViewedMedia } from '@/lib/media-cache';
import { PicturesWait } from '../kit';

interface PictureOptions {
  protectedContent: boolean;
  /** Past everything that is kept, after it has failed. */
  isDirect?: boolean;
}

/**
 * The one way in which a message's pictures are loaded. Protected ones are fetched with the session's headers and
 * kept nowhere; of others the cache of viewed media holds the file, so that the image cache needn't.
 */
export function usePicture(
  url: string | undefined,
  { protectedContent, isDirect = false }: PictureOptions,
): Pick<ImageProps, 'source' | 'cachePolicy' | 'recyclingKey'> {
  const waits = use(PicturesWait);
  const media = useViewedMedia(waits ? undefined : url, {
    protected: protectedContent,
    cacheOnView: !isDirect,
  });
  const cachePolicy =
    isDirect || media.protected ? 'none' : media.canPersist ? 'memory' : 'memory-disk';
  const uri = isDirect && !waits ? url : media.uri;
  return {
    source: uri ? { uri, headers: media.headers } : null,
    cachePolicy,
    recyclingKey: url,
  };
}
