import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '@/i18n';
import { followJoin, joinChat, type Unsettled } from '@/lib/discovery';
import { replaceWithChat } from '@/lib/navigation';
import { holdChat, sync, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { useChange, useScreenFocus, useVisit } from '../../kit';
import type { CommunityPreview } from './use-preview';

interface JoiningOptions {
  preview: CommunityPreview;
  /** An address is being added, which may open the community too. */
  isAdding: boolean;
  onChange: (change: (preview: CommunityPreview) => CommunityPreview) => void;
}

export interface Joining {
  isJoining: boolean;
  join: (note?: string) => void;
  /** Set if the server has said that the community is for subscribers only. */
  denial: Extract<Unsettled, { kind: 'needs_access' }> | null;
  /** Opens the chat in place of the preview. */
  enter: () => void;
}

/** Asks to join, and opens the chat as soon as the user is a member, however that happened. */
export function useJoining({ preview, isAdding, onChange }: JoiningOptions): Joining {
  const { id, role } = preview.chat;
  const [isJoining, change] = useChange();
  const [denial, setDenial] = useState<Joining['denial']>(null);
  const isFirstEntry = useFirstEntry();
  const enter = () => replaceWithChat(id, isFirstEntry());

  const isInFront = useScreenFocus();
  const isMember = useStore(({ chats }) => !!chats[id]?.role) || !!role;
  const mayEnter = isMember && !preview.banned && isInFront && !isAdding && !isJoining;
  const visit = useVisit();
  const enterNow = useEffectEvent(async () => {
    const stays = visit();
    // The stored chat list may still have a chat from which the user has been removed.
    if (!role) await sync(true);
    const isListed = !!useStore.getState().chats[id]?.role;
    if (!stays?.() || !(role || isListed)) return;
    if (!isListed) holdChat(preview.chat); // else the chat's screen would lead back here
    if (preview.request_status === 'pending') toast(t('group.yourRequestWasApprovedWelcome'));
    enter();
  });
  useEffect(() => {
    if (mayEnter) void enterNow();
  }, [mayEnter]);

  const tell = (left: Unsettled) => {
    if (left.kind === 'needs_access') setDenial(left);
    else if (left.kind === 'banned') onChange((shown) => ({ ...shown, banned: true }));
    else onChange((shown) => ({ ...shown, request_status: 'pending' }));
  };
  const join = (note = '') => {
    const written = note.trim();
    void change(
      async (stays) => {
        const outcome = await joinChat(id, written ? { note: written } : {});
        return followJoin(id, outcome, 'page', outcome.kind === 'member' ? isFirstEntry() : stays);
      },
      {
        done: (left) => {
          if (left) tell(left);
        },
      },
    );
  };
  return { isJoining, join, denial, enter };
}

/** Lets the chat open only once, though several ways lead there at the same moment. */
function useFirstEntry() {
  const visit = useVisit();
  const hasEntered = useRef(false);
  return () => {
    const stays = visit();
    return () => {
      if (hasEntered.current || !stays?.()) return false;
      hasEntered.current = true;
      return true;
    };
  };
}
