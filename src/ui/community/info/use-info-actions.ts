/*
 * Offers the actions for a whole chat: changing its photo, opening a voice room, leaving, deleting
 * and sharing. The voice room, leaving and deletion start through one `begin`, each under its own
 * name, and are handed a check that tells whether the visit still lasts. Leaving and deletion also
 * share `ending`, which is set by a callback on agreement and cleared when their promise settles,
 * even after an error. The photo has its own saving state, and sharing has none.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { SHARE } from '@/lib/api';
import { pickAvatar, saveChatAvatar } from '@/lib/avatar';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { ChatRecord } from '@/lib/records';
import { shareLink } from '@/lib/share/links';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { askToLeave, confirmVoiceRoom, leaveBehind } from '../../chat/actions';
import { askFirst, useChange, useOncePerVisit, type Visit } from '../../kit';

/** The community's web address, for people without the app. */
export const communityLink = ({ id, handle }: Pick<ChatRecord, 'id' | 'handle'>): string =>
  `${SHARE}/c/${handle ? encodeURIComponent(handle) : id}`;

/**
 * Asks first and deletes in the button's handler. `onAgreed` comes before the request, so the
 * caller can show the deletion while it runs. The message and `leaveBehind` come after the awaited
 * request, so a rejected one skips both.
 */
async function askToDelete(chat: ChatRecord, isHere: Visit, onAgreed: () => void): Promise<void> {
  const isChannel = chat.format === 'channel';
  await askFirst(
    t(isChannel ? 'chat.info.deleteThisChannelId' : 'chat.info.deleteThisGroupId'),
    t('chat.info.willDisappearForAllMembersAndCantId', { title: chatTitle(chat) }),
    {
      text: t('chat.info.deletePermanentlyId'),
      style: 'destructive',
      onPress: async () => {
        // The question may be answered after the visit has ended. Nothing is deleted then.
        if (!isHere()) return;
        onAgreed();
        await carryOut('DELETE /chats/:id', { id: chat.id });
        toast(t('chat.info.communityDeletedId'));
        leaveBehind(chat.id, isHere);
      },
    },
  );
}

/** The actions for a whole chat, for its card and its management. */
export function useInfoActions(chat: ChatRecord) {
  const begin = useOncePerVisit<'voice' | 'leave' | 'delete'>();
  /** The confirmed action, while it runs. */
  const [ending, setEnding] = useState<'leave' | 'delete' | null>(null);
  const rest = () => setEnding(null);
  const [isPhotoSaving, savePhoto] = useChange();
  const leaving = t(
    chat.format === 'channel' ? 'chat.info.leaveThisChannelId' : 'chat.info.leaveThisGroupId',
  );
  const changePhoto = async () => {
    try {
      const file = await pickAvatar('community');
      // Null means that there is no picture to save, so neither the saving state nor the store is
      // touched.
      if (file === null) return;
      // Picking stays outside `savePhoto`, so the time spent choosing isn't part of the saving.
      // The outer `try` still reports an error from the picker.
      await savePhoto(async () => {
        await saveChatAvatar(chat.id, file);
        void sync(true);
      });
    } catch (error) {
      toast(errText(error), 'err');
    }
  };
  return {
    ending,
    isPhotoSaving,
    changePhoto: () => void changePhoto(),
    // The second argument is true if no room is live, which includes a chat without a `room`.
    openVoice: () => begin('voice', (isHere) => confirmVoiceRoom(chat, !chat.room?.live, isHere)),
    leave: () =>
      begin('leave', (isHere) =>
        askToLeave(chat, isHere, leaving, chatTitle(chat), () => setEnding('leave')).finally(rest),
      ),
    remove: () =>
      begin('delete', (isHere) =>
        askToDelete(chat, isHere, () => setEnding('delete')).finally(rest),
      ),
    share: () => void shareLink(communityLink(chat)),
  };
}

export type InfoActions = ReturnType<typeof useInfoActions>;
