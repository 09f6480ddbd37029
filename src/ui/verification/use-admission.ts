import { useEffect, useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { tellFailedCheck } from '@/lib/checking';
import { followJoin, joinChat, type Requirements, type Unsettled } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { useVisit, type Visit } from '../kit';

const WORDS: Partial<Record<Unsettled['kind'], TextKey>> = {
  pending: 'i.yourRequestWasSentToTheAdminsToken',
  needs_access: 'joinform.thisCommunityIsForSubscribersOnlyId',
};

/**
 * Tries to join, and opens what follows. Returns the community's requirements, or null if it names
 * none. Returns undefined if another screen opens or the user has left.
 */
async function enter(chatId: string, stays: Visit): Promise<Requirements | null | undefined> {
  try {
    const outcome = await joinChat(chatId);
    if (!stays()) return undefined;
    if (outcome.kind === 'needs_verify') return outcome;
    const left = await followJoin(chatId, outcome, 'step', stays);
    if (!left) return undefined;
    if (left.kind === 'banned') throw new ApiError(403, 'banned');
    const text = WORDS[left.kind];
    if (text) toast(t(text));
  } catch (error) {
    if (stays()) toast(errText(error), 'err');
    else tellFailedCheck(error);
  }
  return null;
}

/**
 * Tries to join the community each time the user's accounts have loaded, and opens it as soon as
 * they suffice. Returns its last requirements; undefined until there is an answer.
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
