import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { isPrivateMessage } from '@/lib/private-messages';
import { sendImage } from '@/lib/store';
import { toast } from '@/lib/toast';
import { pickPhotos, takePhoto } from '@/platform/photo-picker';
import type { Picture } from '@/platform/pictures';
import type { Envelope } from './desk';

const MOST_PHOTOS = 6;

/** The photos to send; empty when the user has chosen none. */
export async function choosePhotos(from: 'gallery' | 'camera', isPrivate: boolean) {
  try {
    if (from === 'gallery') return await pickPhotos(isPrivate ? 1 : MOST_PHOTOS);
    const photos = await takePhoto();
    if (!photos) toast(t('chat.allowAccessToSendAPhotoId'), 'err');
    return photos ?? [];
  } catch (error) {
    toast(errText(error), 'err');
    return [];
  }
}

/** The caption and the answer go with the first one; an answer in private keeps all of them private. */
export function sendPhotos(
  chatId: string,
  photos: readonly Picture[],
  { text, replyTo, isPrivate }: Envelope,
): void {
  const staysPrivate = replyTo !== null && isPrivateMessage(replyTo);
  photos.forEach(({ uri, width, height }, index) => {
    const isFirst = index === 0;
    sendImage(chatId, {
      uri,
      w: width,
      h: height,
      text: isFirst ? text : '',
      replyTo: isFirst || staysPrivate ? replyTo : null,
      isPrivate,
    }).catch((error) => toast(errText(error), 'err'));
  });
}
