/*
 * Fetches one chat by id, completes its record and serves it through a load keyed by that id,
 * whose reload is also handed to useDeclined.
 */
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { ChatPageAnswer, ChatRecord } from '@/lib/records';
import { completeChat } from '@/lib/records/complete';
import { useDeclined } from '../../common/use-hub-events';
import { useLoad } from '../../kit';

export interface CommunityPreview extends ChatPageAnswer {
  chat: ChatRecord;
}

async function fetchPreview(id: string): Promise<CommunityPreview> {
  const answer = await ask('GET /chats/:id', { id });
  const chat = completeChat(answer.chat);
  // A record that can't be completed fails here too, since undefined never equals the id.
  if (chat?.id !== id) throw badAnswer();
  return { ...answer, chat };
}

/** Loads the community's presentation and the user's status in it. */
export function usePreview(id: string) {
  const preview = useLoad(id, () => fetchPreview(id));
  useDeclined(preview.reload);
  return preview;
}
