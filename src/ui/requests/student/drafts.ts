import { useEffect, useEffectEvent } from 'react';
import { takeReturned, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import { continueText } from '../../chat/composer/use-draft';
import { keptForms } from '../../kit';

/** Drafts to the teams of groups, by group. */
const drafts = keptForms({ text: '' });

/** The draft to a group's team. Texts that the server refused return to it. */
export function useDraft(groupId: string): [text: string, write: (text: string) => void] {
  const [{ text }, change] = drafts.useForm(groupId);
  const write = (next: string) => change({ text: next });

  const hasReturned = useOwnPrivateRequestsStore(({ returned }) => groupId in returned);
  const takeBack = useEffectEvent(() => {
    const texts = [...takeReturned(groupId), drafts.read(groupId).text];
    write(texts.filter(Boolean).join('\n'));
  });
  useEffect(() => {
    if (hasReturned) takeBack();
  }, [hasReturned]);
  return [text, write];
}

/** Moves the draft to the private chat, once the team has accepted the request. */
export function takeDraftAlong(groupId: string, supportId: string): void {
  continueText(supportId, drafts.read(groupId).text);
  drafts.forget(groupId);
}
