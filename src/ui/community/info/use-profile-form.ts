/*
 * Keeps the state of the form for a community's name and description. Opening it stores the same
 * values twice: `opened` stays as it was, and `draft` takes what is written. Saving compares the
 * two to find the fields that the user has changed, and hands `saveProfile` a function, so the
 * comparison with the newest chat is made again for each try.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';
import { newestChat } from '@/lib/store';
import { toast } from '@/lib/toast';
import type { CommunityRights } from '../../common/community-rights';
import { useFormSaving } from '../../kit';
import { saveProfile } from './save-profile';

const SHORTEST_TITLE = 2;

interface Draft {
  title: string;
  about: string;
}

/** The form for a community's name and description. */
export function useProfileForm(chat: ChatRecord, rights: CommunityRights) {
  const { id } = chat;
  const [isOpen, setIsOpen] = useState(false);
  const [draft, setDraft] = useState<Draft | null>(null);
  const [opened, setOpened] = useState<Draft | null>(null);
  const [isSaving, sendForm] = useFormSaving(draft);

  const save = () => {
    if (!isOpen || !draft || !rights.canEditProfile) return;
    // Spaces at the ends don't count: " A " has one character left and is refused.
    if (draft.title.trim().length < SHORTEST_TITLE) {
      toast(t('chat.info.enterTheCommunityNameId'), 'err');
      return;
    }
    const done = () => {
      setIsOpen(false);
      toast(t('admin.savedMoney'));
    };
    // If the name was opened as "Chess" and is still "Chess", but the description was edited, the
    // name comes from the newest chat and the description from the draft.
    const profile = async () => {
      const newest = await newestChat(chat);
      // An unchanged field takes the newest value, which somebody else may have set.
      const written = (part: keyof Draft) =>
        (draft[part] === opened?.[part] ? (newest[part] ?? '') : draft[part]).trim();
      return { title: written('title'), about: written('about') };
    };
    sendForm(() => saveProfile(id, profile), done);
  };
  const open = () => {
    // A missing description becomes an empty text here, so an untouched field equals its opened
    // value when saving.
    const found = { title: chat.title, about: chat.about ?? '' };
    setOpened(found);
    setDraft(found);
    setIsOpen(true);
  };
  return {
    /** Null if the form is closed. */
    draft: isOpen ? draft : null,
    isSaving,
    open,
    close: () => setIsOpen(false),
    // Makes a new object, because `opened` and `draft` start as the same one and a change in place
    // would hide the edit from `save`. Without a draft it stays null.
    write: (part: Partial<Draft>) => setDraft((now) => now && { ...now, ...part }),
    save,
  };
}

export type ProfileForm = ReturnType<typeof useProfileForm>;
