/** Profile pictures of people, communities and companies. */

import { carryOut, carryPicture } from '../carry-out';
import { uploadFile } from '../media';
import type { UploadedFileAnswer } from '../records';

const SIDE = 512;
const JPEG_QUALITY = { account: 0.8, community: 0.82, company: 0.82 };

/**
 * Lets the user pick a photo and crops it to a square. Returns a temporary file to upload, kept
 * until the app closes, or null if the user cancelled. `begun` is called once a photo is chosen.
 */
export async function pickAvatar(
  whose: keyof typeof JPEG_QUALITY,
  begun?: () => void,
): Promise<string | null> {
  const { pickSquarePhoto } = await import('@/platform/photo-picker');
  const picked = await pickSquarePhoto();
  if (!picked) return null;
  begun?.();
  const { saveAsSquare } = await import('@/platform/pictures');
  return (await saveAsSquare(picked, SIDE, JPEG_QUALITY[whose])).uri;
}

/** Returns the `avatar_key` to save. `target` is "me", or the id of a community or company. */
export async function uploadAvatar(file: string, target: string): Promise<string> {
  const query = { kind: 'avatar', target };
  const send = () => uploadFile<UploadedFileAnswer>(file, query, 'image/jpeg');
  return (await carryPicture(send)).key;
}

export async function saveChatAvatar(chatId: string, file: string): Promise<void> {
  await carryOut('PATCH /chats/:id', {
    id: chatId,
    body: { avatar_key: await uploadAvatar(file, chatId) },
  });
}
