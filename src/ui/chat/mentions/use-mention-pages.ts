import { useState } from 'react';
import type { MentionPageRecord } from '@/lib/records';
import { fetchChatMentions } from '@/lib/store';
import { useErrorNotice, useLoad } from '../../kit';

const PAGE = 30;
const PAGES_KEPT = 10;

/** Pages by the `seq` before which they end; 0 for the newest page. */
type Pages = ReadonlyMap<number, MentionPageRecord>;

function withPage(pages: Pages, before: number, page: MentionPageRecord): Pages {
  const next = new Map(pages).set(before, page);
  if (next.size > PAGES_KEPT) next.delete(next.keys().next().value!);
  return next;
}

/** Pages through the messages that mention the user. Keeps its place for the next opening. */
export function useMentionPages(chatId: string, isOpen: boolean) {
  const [before, setBefore] = useState(0);
  /** The newer pages that the user came from. */
  const [newer, setNewer] = useState<readonly number[]>([]);
  const [pages, setPages] = useState<Pages>(new Map());

  // Each opening fetches again, and shows the old page meanwhile.
  const [visit, setVisit] = useState({ isOpen, count: 0 });
  if (visit.isOpen !== isOpen) setVisit({ isOpen, count: visit.count + 1 });
  const { loaded, reload } = useLoad(isOpen ? `${visit.count} ${before}` : null, async () => {
    const page = await fetchChatMentions(chatId, { limit: PAGE, before: before || undefined });
    setPages((kept) => withPage(kept, before, page));
    return page;
  });
  const page = loaded.kind === 'ready' ? loaded.value : pages.get(before);

  const failure = loaded.kind === 'failed' ? loaded.error : null;
  useErrorNotice(failure !== null && page !== undefined ? failure : undefined);

  const older = page?.has_older ? page.messages.at(-1)?.seq : null;
  const previous = newer.at(-1);
  return {
    page,
    failure,
    retry: reload,
    /** Undefined at the end. */
    goNewer:
      previous === undefined
        ? undefined
        : () => {
            setBefore(previous);
            setNewer(newer.slice(0, -1));
          },
    goOlder:
      older == null
        ? undefined
        : () => {
            setBefore(older);
            setNewer([...newer, before]);
          },
  };
}
