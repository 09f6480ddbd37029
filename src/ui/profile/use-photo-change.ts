/*
 * Takes a photo from the picker to the account in a fixed order: pick, upload, store the returned
 * key with PATCH, then refresh the account so that the new picture shows.
 */
import { useState } from 'react';
import { getToken } from '@/lib/api';
import { pickAvatar, uploadAvatar } from '@/lib/avatar';
import { carryOut, insist } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import { refreshMe } from '@/lib/store';
import { toast } from '@/lib/toast';
import { useVisit } from '../kit';

/** Lets the user choose a new photo for the account, and uploads it. */
export function usePhotoChange(): [isUploading: boolean, change: () => Promise<void>] {
  const [isUploading, setIsUploading] = useState(false);
  const visit = useVisit();
  const change = async () => {
    if (isUploading) return;
    const stays = visit();
    // Remembered before the slow steps, to be compared with the token after the upload.
    const session = getToken();
    try {
      const file = await pickAvatar('account', () => setIsUploading(true));
      // Null means that there is nothing to upload; `finally` still clears the flag.
      if (file === null) return;
      const avatar_key = await uploadAvatar(file, 'me');
      if (getToken() !== session) return; // else another account gets the photo
      await carryOut('PATCH /me', { body: { avatar_key } });
      await insist(refreshMe);
    } catch (error) {
      if (stays?.()) toast(errText(error), 'err');
    } finally {
      setIsUploading(false);
    }
  };
  return [isUploading, change];
}
