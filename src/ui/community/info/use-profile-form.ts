import { useState } from 'react';
import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import type { CommunityRights } from '../../common/community-rights';
import { useChange } from '../../kit';
import { saveProfile, tellRefusal } from './save-profile';

const SHORTEST_TITLE = 2;

interface Draft {
  title: string;
  about: string;
}

/** A community's name and description while they are written anew. */
export function useProfileForm(chat: ChatRecord, rights: CommunityRights) {
  const { id } = chat;
  /** Null: nothing is being edited. */
  const [draft, setDraft] = useState<Draft | null>(null);
  const [opened, setOpened] = useState<Draft | null>(null);
  const [isSaving, change] = useChange();

  const save = () => {
    if (!draft || !rights.canEditProfile) return;
    // What is left as it was found may have been changed by somebody else since.
    const written = (part: keyof Draft) =>
      (draft[part] === opened?.[part] ? (chat[part] ?? '') : draft[part]).trim();
    const [title, about] = [written('title'), written('about')];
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
  const open = () => {
    const found = { title: chat.title, about: chat.about ?? '' };
    setOpened(found);
    setDraft(found);
  };
  return {
    draft,
    isSaving,
    open,
    close: () => setDraft(null),
    write: (part: Partial<Draft>) => setDraft((now) => now && { ...now, ...part }),
    save,
  };
}

export type ProfileForm = ReturnType<typeof useProfileForm>;
