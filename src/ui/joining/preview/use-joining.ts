import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '@/i18n';
import { joinChat, joinFormHref, type JoinOutcome, verifyHref } from '@/lib/discovery';
import { replaceWithChat, router } from '@/lib/navigation';
import type { ChatPageAnswer } from '@/lib/records';
import { sync, syncIfSoon, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { useChange, useScreenFocus, useVisit, type Visit } from '../../kit';

interface JoiningOptions {
  preview: ChatPageAnswer;
  /** An address is being added, which may open the community too. */
  isAdding: boolean;
  onChange: (change: (preview: ChatPageAnswer) => ChatPageAnswer) => void;
}

export interface Joining {
  isJoining: boolean;
  join: (note?: string) => void;
  /** The community's answer that it is for subscribers only. */
  denial: Extract<JoinOutcome, { kind: 'needs_access' }> | null;
  /** Opens the chat in place of the preview. */
  enter: () => void;
}

/** Asks to be let in, and goes in as soon as the user may, whoever has let them in and wherever. */
export function useJoining({ preview, isAdding, onChange }: JoiningOptions): Joining {
  const { id, role } = preview.chat;
  const [isJoining, change] = useChange();
  const [denial, setDenial] = useState<Joining['denial']>(null);
  const enter = useEntering(id);

  const isInFront = useScreenFocus();
  const isMember = useStore(({ chats }) => !!chats[id]?.role) || !!role;
  const mayEnter = isMember && !preview.banned && isInFront && !isAdding && !isJoining;
  const visit = useVisit();
  const enterNow = useEffectEvent(async () => {
    const stays = visit();
    // The list that was kept from last time may still have a chat from which the user has been removed since.
    if (!role) await sync(true);
    if (!stays?.() || !(role || useStore.getState().chats[id]?.role)) return;
    if (preview.request_status === 'pending') toast(t('group.yourRequestWasApprovedWelcome'));
    enter();
  });
  useEffect(() => {
    if (mayEnter) void enterNow();
  }, [mayEnter]);

  const follow = (outcome: JoinOutcome, stays: Visit) => {
    switch (outcome.kind) {
      case 'member':
        enter();
        break;
      case 'needs_access':
        setDenial(outcome);
        break;
      case 'needs_verify':
        router.run((bound) => bound.push(verifyHref(id)), stays);
        break;
      case 'join_form':
        router.run((bound) => bound.push(joinFormHref(id)), stays);
        break;
      case 'banned':
        onChange((shown) => ({ ...shown, banned: true }));
        break;
      case 'pending':
      case 'other':
        onChange((shown) => ({ ...shown, request_status: 'pending' }));
    }
  };
  const join = (note = '') => {
    const written = note.trim();
    const work = async () => {
      const outcome = await joinChat(id, written ? { note: written } : {});
      if (outcome.kind === 'member') await syncIfSoon();
      return outcome;
    };
    void change(work, { done: follow });
  };
  return { isJoining, join, denial, enter };
}

/** The chat opens once, though several ways lead there at the same moment. */
function useEntering(chatId: string) {
  const visit = useVisit();
  const hasEntered = useRef(false);
  return () => {
    const stays = visit();
    replaceWithChat(chatId, () => {
      if (hasEntered.current || !stays?.()) return false;
      hasEntered.current = true;
      return true;
    });
  };
}
