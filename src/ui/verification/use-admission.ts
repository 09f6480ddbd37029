import { useEffect, useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import {
  enterJoinedChat,
  joinChat,
  joinFormHref,
  type JoinOutcome,
  type Requirements,
} from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import { toast, useVisit, type Visit } from '../kit';

const UNDECIDED: Partial<Record<JoinOutcome['kind'], TextKey>> = {
  pending: 'i.yourRequestWasSentToTheAdminsToken',
  needs_access: 'joinform.thisCommunityIsForSubscribersOnlyId',
};

/** Tries to join, and takes the user where that leads. Gives what the community still asks for. */
async function enter(chatId: string, stays: Visit): Promise<Requirements | undefined> {
  try {
    const outcome = await joinChat(chatId);
    if (!stays()) return undefined;
    switch (outcome.kind) {
      case 'member':
        await enterJoinedChat(chatId, stays);
        return undefined;
      case 'needs_verify':
        return outcome;
      case 'join_form':
        // In place of this screen: coming back here would only lead there again.
        router.run((bound) => bound.replace(joinFormHref(chatId)), stays);
        return undefined;
      case 'banned':
        throw new ApiError(403, 'banned');
      default: {
        const text = UNDECIDED[outcome.kind];
        if (text) toast(t(text));
        return undefined;
      }
    }
  } catch (error) {
    if (stays()) toast(errText(error), 'err');
    return undefined;
  }
}

/**
 * Tries to join the community each time the user's accounts have been loaded, and opens it as soon as they suffice.
 * Gives what it asked for last.
 */
export function useAdmission(chatId: string | undefined, accounts: unknown): Requirements | null {
  const visit = useVisit();
  const [asked, setAsked] = useState<{ chatId: string; requirements: Requirements }>();
  useEffect(() => {
    const stays = visit();
    if (chatId === undefined || accounts === undefined || !stays) return;
    void enter(chatId, stays).then((requirements) => {
      if (requirements) setAsked({ chatId, requirements });
    });
  }, [accounts, chatId, visit]);
  return asked !== undefined && asked.chatId === chatId ? asked.requirements : null;
}
