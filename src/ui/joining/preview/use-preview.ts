import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { ChatPageAnswer } from '@/lib/records';
import { completeListed } from '@/lib/records/complete';
import { useDeclined } from '../../common/use-hub-events';
import { useLoad } from '../../kit';

async function fetchPreview(id: string): Promise<ChatPageAnswer> {
  const answer = await ask('GET /chats/:id', { id });
  if (answer?.chat?.id !== id) throw badAnswer();
  return { ...answer, chat: completeListed(answer.chat), banned: !!answer.banned };
}

/** How the community presents itself, and where the user stands with it. */
export function usePreview(id: string) {
  const preview = useLoad(id, () => fetchPreview(id));
  useDeclined(preview.reload);
  return preview;
}
