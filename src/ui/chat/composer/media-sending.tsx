import type { ReactElement } from 'react';
import { t } from '@/i18n';
import type { AttachItem } from './AttachSheet';
import type { WritingRights } from './rules';
import { choosePhotos, sendPhotos } from './send-photos';
import type { ComposerState } from './use-composer';

/** Sending photos, videos and files: what the attach sheet offers of it, and a video that is on its way. */
export interface MediaSending {
  gallery: (AttachItem | false)[];
  takePhoto: () => void;
  /** A video is being prepared or uploaded, or waits: nothing else can be written until it has gone. */
  inProgress: boolean;
  /** Stands above the field. */
  view: ReactElement | null;
}

export function useMediaSending(
  composer: ComposerState,
  { mediaOff }: Pick<WritingRights, 'mediaOff'>,
): MediaSending {
  const { chatId, envelope, slowGuard, sent } = composer;
  const pick = async (from: 'gallery' | 'camera') => {
    const chosen = await choosePhotos(from, envelope.isPrivate);
    if (chosen.length === 0 || !slowGuard()) return;
    sendPhotos(chatId, chosen, envelope);
    sent(envelope);
  };
  return {
    gallery: [
      !mediaOff && {
        id: 'photo',
        icon: 'image',
        title: t('chat.photoFromGalleryId'),
        run: () => void pick('gallery'),
      },
      !mediaOff && {
        id: 'camera',
        icon: 'camera',
        title: t('chat.takeAPhotoId'),
        run: () => void pick('camera'),
      },
    ],
    takePhoto: () => void pick('camera'),
    inProgress: false,
    view: null,
  };
}
