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
import { toast } from '@/lib/toast';
import { useVisit, type Visit } from '../kit';

const UNDECIDED: Partial<Record<JoinOutcome['kind'], TextKey>> = {
  pending: 'i.yourRequestWasSentToTheAdminsToken',
  needs_access: 'joinform.thisCommunityIsForSubscribersOnlyId',
};

/**
 * Tries to join, and takes the user where that leads. Gives what the community asks for, null where it names nothing,
 * and no answer where another screen comes in place of this one or the user has left.
 */
async function enter(chatId: string, stays: Visit): Promise<Requirements | null | undefined> {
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
        return null;
      }
    }
  } catch (error) {
    if (stays()) toast(errText(error), 'err');
    return null;
  }
}

/**
 * Tries to join the community each time the user's accounts have been loaded, and opens it as soon as they suffice.
 * Gives what it asked for last; nothing until it has answered.
 */
export function useAdmission(
  chatId: string | undefined,
  accounts: unknown,
): Requirements | null | undefined {
  const visit = useVisit();
  const [asked, setAsked] = useState<{ chatId: string; requirements: Requirements | null }>();
  useEffect(() => {
    const stays = visit();
    if (chatId === undefined || accounts === undefined || !stays) return;
    void enter(chatId, stays).then((answer) => {
      if (answer === undefined) return;
      setAsked((before) => {
        const known = before?.chatId === chatId ? before.requirements : null;
        return { chatId, requirements: answer ?? known };
      });
    });
  }, [accounts, chatId, visit]);
  if (chatId === undefined) return null;
  return asked?.chatId === chatId ? asked.requirements : undefined;
}
