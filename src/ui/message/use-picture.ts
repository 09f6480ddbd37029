import type { ImageProps } from 'expo-image';
import { use, useEffect, useState } from 'react';
import { useViewedMedia } from '@/lib/media-cache';
import { shownAddress } from '@/platform/files';
import { PicturesWait, useOnceOnline } from '../kit';

/** Browsers can't show stored files by these names, and iOS may have moved files with an update. */
const isPageFile = (url: string) => url.startsWith('opfs:');
const isFile = (url: string) => url.startsWith('file:') || isPageFile(url);

/** The address at which views find a local file; undefined until known. Others stay unchanged. */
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
      () => show(url), // the file is gone, and the view will show that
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
  /** Skips all caches, after a failure. */
  isDirect?: boolean;
  /** False for a picture drawn ahead of time, which isn't cached yet. */
  isActive?: boolean;
}

/**
 * Loads the pictures of all messages. Protected ones are fetched with the session's headers and
 * never stored. The cache of viewed media stores the files of others, so the image cache doesn't.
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
    accessibilityLabel: '', // the view around it has the label
  };
}
