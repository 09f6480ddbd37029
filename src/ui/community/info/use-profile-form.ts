import { useState } from 'react';
import { t } from '@/i18n';
import { ApiError, path } from '@/lib/api';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';
import { toast, useChange, type Visit } from '../../kit';
import type { ChatRights } from '../rights';

const SHORTEST_TITLE = 2;

interface Draft {
  title: string;
  about: string;
}

/** Says why, and looks whether the right to do so has gone. */
export function tellRefusal(error: unknown, stays: Visit): void {
  if (stays()) toast(errText(error), 'err');
  if (error instanceof ApiError && error.status === 403) void sync(true);
}

/** Saves what a chat is called and who may join, and shows it at once. */
export async function saveProfile(
  id: string,
  profile: Partial<Pick<ChatRecord, 'title' | 'about' | 'visibility'>>,
): Promise<void> {
  await ask('PATCH', path`/chats/${id}`, profile);
  patchChat(id, profile);
  void sync(true);
}

/** A community's name and description while they are written anew. */
export function useProfileForm(chat: ChatRecord, rights: ChatRights) {
  const { id } = chat;
  /** Null: nothing is being edited. */
  const [draft, setDraft] = useState<Draft | null>(null);
  const [isSaving, change] = useChange();

  const save = () => {
    if (!draft || !rights.canEditProfile) return;
    const [title, about] = [draft.title.trim(), draft.about.trim()];
    if (title.length < SHORTEST_TITLE) {
      toast(t('chat.info.enterTheCommunityNameId'), 'err');
      return;
    }
    void change(() => saveProfile(id, { title, about }), {
      done: (_, stays) => {
        setDraft(null);
        if (stays()) toast(t('admin.savedMoney'));
      },
      failed: tellRefusal,
    });
  };
  return {
    draft,
    isSaving,
    open: () => setDraft({ title: chat.title, about: chat.about ?? '' }),
    close: () => setDraft(null),
    write: (part: Partial<Draft>) => setDraft((now) => now && { ...now, ...part }),
    save,
  };
}

export type ProfileForm = ReturnType<typeof useProfileForm>;
