import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { sendImage } from '@/lib/store';
import { toast } from '@/lib/toast';
import { pickPhotos, takePhoto } from '@/platform/photo-picker';
import type { Picture } from '@/platform/pictures';
import type { Envelope } from '../desk';
import { envelopeOf } from './envelopes';

const MOST_PHOTOS = 6;

/** The photos to send; none when the user has chosen none. */
export async function choosePhotos(
  from: 'gallery' | 'camera',
  isPrivate: boolean,
): Promise<Picture[]> {
  if (from === 'gallery') return pickPhotos(isPrivate ? 1 : MOST_PHOTOS);
  const photos = await takePhoto();
  if (!photos) toast(t('chat.allowAccessToSendAPhotoId'), 'err');
  return photos ?? [];
}

export function sendPhotos(chatId: string, photos: readonly Picture[], envelope: Envelope): void {
  photos.forEach(({ uri, width, height }, index) => {
    sendImage(chatId, { uri, w: width, h: height, ...envelopeOf(index, envelope) }).catch((error) =>
      toast(errText(error), 'err'),
    );
  });
}
