/*
 * Sends a mute patch to the sheet's chats and reports how it went: an error text keeps the sheet
 * open, full success closes it with a toast.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { applyMuteToChats, type ChatPrefPatch, type MuteOutcome } from '@/lib/mute';
import { closeMuteOptions, type MuteTargetRecord } from '@/lib/mute-target';
import type { ChatRecord } from '@/lib/records';
import { setChatPref } from '@/lib/store';
import { toast } from '@/lib/toast';

interface ApplyMute {
  isSaving: boolean;
  error: string | null;
  forgetError: () => void;
  /** Changes all chats of the sheet, or only some. Closes the sheet if all of them are changed. */
  apply: (patch: ChatPrefPatch, only?: readonly ChatRecord[]) => Promise<void>;
}

export function useApplyMute(target: MuteTargetRecord, chats: readonly ChatRecord[]): ApplyMute {
  const [isSaving, setIsSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const apply = async (patch: ChatPrefPatch, only?: readonly ChatRecord[]) => {
    const asked = only ?? chats;
    if (isSaving || asked.length === 0) return;
    // Chats that the user is no longer in count as failures, but only when the whole target was
    // asked: 5 ids with 4 chats found give 1.
    const missing = only ? 0 : target.ids.length - chats.length;
    setIsSaving(true);
    setError(null);
    const outcome = await applyMuteToChats(asked, patch, setChatPref);
    setIsSaving(false);
    if (outcome.failed.length + missing > 0) {
      setError(failureText(outcome, missing, !!target.bulk));
      return;
    }
    closeMuteOptions();
    // Both ways of lifting a limit, `muted: false` and a null `notify_only`, give the unmuted
    // text.
    const silences = patch.muted || !!patch.notify_only;
    toast(t(silences ? 'mute.saved' : 'chat.notificationsUnmutedId'));
  };
  return { isSaving, error, forgetError: () => setError(null), apply };
}

function failureText({ failed, total }: MuteOutcome, missing: number, isBulk: boolean): string {
  const [first] = failed;
  // A single chat shows its own error. Bulk counts the missing in both numbers: 1 failure of 4
  // with 1 missing reads 2 of 5.
  return first && !isBulk
    ? errText(first.error)
    : t('mute.partialFailure', { failed: failed.length + missing, total: total + missing });
}
