/** The pictures that people, communities and companies choose for themselves. */

import { carryOut, carryPicture } from '../carry-out';
import { uploadFile } from '../media';
import type { UploadedFileAnswer } from '../records';

const SIDE = 512;
const JPEG_QUALITY = { account: 0.8, community: 0.82, company: 0.82 };

/**
 * A photo from the library, cut to a square and ready to be uploaded: a temporary file that this run of the app keeps.
 * Null when the choice was given up. `begun` is told that one was chosen.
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

/** Gives the `avatar_key` to save with the owner's record. The target is "me", or a community's or company's id. */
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
