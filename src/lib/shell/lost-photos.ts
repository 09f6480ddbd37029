/*
 * Picks up a photo choice that a remembered purpose ties to a chat and perhaps a reply.
 */
import { lostPhotos } from '@/platform/photo-picker';
import { errText } from '../error-texts';
import { openChatScreen } from '../navigation';
import { forgetPhotoPurpose, lostPhotoPurpose } from '../photo-purpose';
import { sendImage } from '../store';
import { toast } from '../toast';

/** Sends photos chosen while the app was closed. Their caption is still in the composer. */
export async function sendLostPhotos(isCurrent: () => boolean): Promise<void> {
  const purpose = lostPhotoPurpose();
  if (!purpose) return;
  const photos = await lostPhotos(purpose.before).catch(() => []);
  // The wait may outlast the user or this purpose; then nothing is sent or forgotten here.
  if (!isCurrent() || lostPhotoPurpose() !== purpose) return;
  // Forgotten before sending, so a second run finds no purpose.
  forgetPhotoPurpose();
  if (photos.length === 0) return;
  openChatScreen(purpose.chatId);
  for (const [index, { uri, width, height }] of photos.entries()) {
    // Of three photos, only the first is a reply.
    const replyTo = index === 0 ? purpose.replyTo : null;
    sendImage(purpose.chatId, { uri, w: width, h: height, replyTo }).catch((error) =>
      toast(errText(error), 'err'),
    );
  }
}
