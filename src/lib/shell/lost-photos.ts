import { lostPhotos } from '@/platform/photo-picker';
import { errText } from '../error-texts';
import { openChatScreen } from '../navigation';
import { endPhotoErrand, lostErrand } from '../photo-errand';
import { sendImage } from '../store';
import { toast } from '../toast';

/** Sends photos chosen while the app was closed. Their caption is still in the composer. */
export async function sendLostPhotos(isCurrent: () => boolean): Promise<void> {
  const errand = lostErrand();
  if (!errand) return;
  const photos = await lostPhotos(errand.before).catch(() => []);
  if (!isCurrent() || lostErrand() !== errand) return;
  endPhotoErrand();
  if (photos.length === 0) return;
  openChatScreen(errand.chatId);
  for (const [index, { uri, width, height }] of photos.entries()) {
    const replyTo = index === 0 ? errand.replyTo : null;
    sendImage(errand.chatId, { uri, w: width, h: height, replyTo }).catch((error) =>
      toast(errText(error), 'err'),
    );
  }
}
