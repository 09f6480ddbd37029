/*
 * Gets photos from the gallery or camera and hands each one to the store as its own message,
 * without waiting, so that failures come back later and one by one.
 */
import { t } from '@/i18n';
import { getToken } from '@/lib/api';
import { errText } from '@/lib/error-texts';
import { withPhotoPurpose } from '@/lib/photo-purpose';
import { isProtectedChat } from '@/lib/private-messages';
import { sendImage, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { pickPhotos, takePhoto } from '@/platform/photo-picker';
import type { Picture } from '@/platform/pictures';
import { type SendOptions, giveBack } from '../draft';
import { changeDraft } from '../use-draft';
import { optionsFor } from './send-options';

const MOST_PHOTOS = 6;

/** The photos to send; none if the user has chosen none. */
export async function choosePhotos(
  from: 'gallery' | 'camera',
  chatId: string,
  { isPrivate, replyTo }: SendOptions,
): Promise<Picture[]> {
  const choose = () => (from === 'camera' ? takePhoto() : pickPhotos(isPrivate ? 1 : MOST_PHOTOS));
  const isSecret = isPrivate || isProtectedChat(useStore.getState().chats[chatId], chatId);
  // Nothing private is stored on the device.
  const photos = await (isSecret ? choose() : withPhotoPurpose({ chatId, replyTo }, choose));
  if (!photos) toast(t('chat.allowAccessToSendAPhotoId'), 'err');
  return photos ?? [];
}

/** If a photo can't be opened, its text returns to the field. */
export function sendPhotos(chatId: string, chosen: readonly Picture[], options: SendOptions): void {
  // Remembered because a send can fail after the user has signed out: neither the notice nor the
  // text may reach the next session.
  const session = getToken();
  if (chosen.length > MOST_PHOTOS) toast(t('chat.photosLimit', { count: MOST_PHOTOS }), 'err');
  chosen.slice(0, MOST_PHOTOS).forEach(({ uri, width, height }, index) => {
    const along = optionsFor(index, options);
    sendImage(chatId, { uri, w: width, h: height, ...along }).catch((error) => {
      if (getToken() !== session) return;
      toast(errText(error), 'err');
      // Gives back what went with this photo, not the whole of options: a failed third photo
      // returns an empty text, so the caption isn't restored while the first photo carries it.
      changeDraft(chatId, (draft) => giveBack(draft, along));
    });
  });
}
