import { continueText } from '../../chat/composer/use-desk';
import { keptForms } from '../../kit';

/** What a member is writing to a group's team, by group. */
export const drafts = keptForms({ text: '' });

/** The team has approved the request meanwhile: the text goes on in the private chat. */
export function takeDraftAlong(groupId: string, supportId: string): void {
  continueText(supportId, drafts.read(groupId).text);
  drafts.forget(groupId);
}
