import { useState } from 'react';
import { t } from '@/i18n';
import { getToken } from '@/lib/api';
import { copyForSending } from '@/lib/outgoing-copies';
import { sendMedia } from '@/lib/store';
import { toast } from '@/lib/toast';
import { deleteFile } from '@/platform/files';
import type { SendOptions } from '../draft';
import type { WritingRights } from '../rules';
import type { ComposerState } from '../use-composer';
import type { VoiceNote } from './recording';

/** The recording is moved to where it stays until it is sent; without room for that it is sent from where it lies. */
async function sendNote(chatId: string, note: VoiceNote, options: SendOptions): Promise<void> {
  const { uri, mime, duration, waveform } = note;
  const session = getToken();
  const extension = mime === 'audio/webm' ? 'webm' : 'm4a';
  const kept = await copyForSending('outgoing-file-v1', uri, extension).catch(() => uri);
  if (kept !== uri) deleteFile(uri).catch(() => undefined);
  if (getToken() !== session) return void deleteFile(kept).catch(() => undefined);
  sendMedia(chatId, {
    ...options,
    kind: 'voice',
    uri: kept,
    mime,
    media: { duration, waveform },
  });
}

/** Voice notes of the composer. */
export function useVoice(
  { chatId, options, slowGuard, sent }: ComposerState,
  { canWrite, richMedia }: Pick<WritingRights, 'richMedia'> & { canWrite: boolean },
) {
  /** What the note being recorded answers, and who will hear it: settled when it begins. */
  const [recording, setRecording] = useState<SendOptions | null>(null);
  return {
    recording,
    /** Nobody speaks for a minute only to hear that it can't be sent. */
    begin: () => {
      if (slowGuard()) setRecording({ ...options, text: '' });
    },
    cancel: () => setRecording(null),
    send: (note: VoiceNote): boolean => {
      if (!recording) return false;
      if (!canWrite || !richMedia) {
        toast(t('api.members_cannot_media'), 'err');
        return false;
      }
      if (!slowGuard()) return false;
      void sendNote(chatId, note, recording);
      setRecording(null);
      sent(recording);
      return true;
    },
  };
}
