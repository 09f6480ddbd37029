import type { ImageProps } from 'expo-image';
import { use, useEffect, useState } from 'react';
import { useViewedMedia } from '@/lib/media-cache';
import { shownAddress } from '@/platform/files';
import { PicturesWait, useOnceOnline } from '../kit';

/** A view can't show the page's own files by their names; on iOS a file may have moved with an update. */
const isPageFile = (url: string) => url.startsWith('opfs:');
const isFile = (url: string) => url.startsWith('file:') || isPageFile(url);

/** Where a view finds a file of this device, none until that is known. Other addresses stay as they are. */
export function useShownAddress(url: string | undefined): string | undefined {
  const [found, setFound] = useState<{ url: string; address: string }>();
  useEffect(() => {
    if (!url || !isFile(url)) return undefined;
    let isWanted = true;
    const show = (address: string) => {
      if (isWanted) setFound({ url, address });
    };
    shownAddress(url).then(
      (address) => address !== url && show(address),
      () => show(url), // it is gone, which the view will say
    );
    return () => {
      isWanted = false;
    };
  }, [url]);
  if (found && found.url === url) return found.address;
  return url && isPageFile(url) ? undefined : url;
}

interface PictureOptions {
  protectedContent: boolean;
  /** Past everything that is kept, after it has failed. */
  isDirect?: boolean;
  /** A picture that is drawn ahead of its turn isn't kept yet. */
  isActive?: boolean;
}

/**
 * The one way in which a message's pictures are loaded. Protected ones are fetched with the session's headers and
 * kept nowhere; of others the cache of viewed media holds the file, so that the image cache needn't.
 */
export function usePicture(
  url: string | undefined,
  { protectedContent, isDirect = false, isActive = true }: PictureOptions,
): Pick<ImageProps, 'source' | 'cachePolicy' | 'recyclingKey' | 'accessibilityLabel' | 'onError'> {
  const waits = use(PicturesWait);
  const address = useShownAddress(waits ? undefined : url);
  const media = useViewedMedia(address, {
    protected: protectedContent,
    active: isActive,
    cacheOnView: !isDirect,
  });
  const cachePolicy =
    isDirect || media.protected ? 'none' : media.canPersist ? 'memory' : 'memory-disk';
  const uri = isDirect ? address : media.uri;
  const [missed, setMissed] = useState<string>();
  const isMissed = missed !== undefined && missed === uri;
  useOnceOnline(isMissed, () => setMissed(undefined));
  return {
    source: uri && !isMissed ? { uri, headers: media.headers } : null,
    cachePolicy,
    recyclingKey: url,
    onError: () => setMissed(uri),
    accessibilityLabel: '', // what stands around it says what it shows
  };
}
