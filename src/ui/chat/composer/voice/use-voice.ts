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

/** Copies the recording to where it is kept until sent. If there is no room, sends the original. */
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
  /** The reply and the readers of the note being recorded, fixed when it begins. */
  const [recording, setRecording] = useState<SendOptions | null>(null);
  return {
    recording,
    /** Checks slow mode first, or the user could record a note that can't be sent. */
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
