import { useEffect, useRef, useState } from 'react';
import { type Load, type LoadOptions, useFirstLoad } from '../loading/use-load';

/** What becomes of the next page. */
type Paging = { kind: 'idle' } | { kind: 'loading' } | { kind: 'failed'; error: unknown };
const IDLE: Paging = { kind: 'idle' };

interface PageLike {
  /** Where the page after it begins; null or absent after the last one. */
  next?: unknown;
}

export interface Pages<Page> extends Omit<Load<Page>, 'edit'> {
  paging: Paging;
  /** Does nothing at the end, and while anything else is on its way. */
  loadMore: () => void;
}

/**
 * A list that comes page by page, begun as `useLoad` begins. A first page that is asked for anew counts for more than
 * a further one: after a change nobody sees the old list again.
 */
export function usePages<Page extends PageLike>(
  key: string | null,
  /** The first page when there is none before it. */
  load: (before?: Page) => Promise<Page>,
  join: (shown: Page, more: Page) => Page,
  options?: LoadOptions,
): Pages<Page> {
  /** The newest first page that is on its way. An older one is dropped when it comes, and holds nobody up. */
  const beginning = useRef<symbol>(undefined);
  const begin = async () => {
    const mine = Symbol('first page');
    beginning.current = mine;
    try {
      return await load();
    } finally {
      if (beginning.current === mine) beginning.current = undefined;
    }
  };
  const { loaded, reload, show } = useFirstLoad(key, begin, options);
  const page = loaded.kind === 'ready' ? loaded.value : undefined;
  const shown = useRef(page);
  useEffect(() => {
    shown.current = page;
  });

  const [paging, setPaging] = useState<{ after: Page | undefined; state: Paging }>();
  const continued = useRef<Page>(undefined);
  const loadMore = async () => {
    if (!page || (page.next ?? null) === null || beginning.current || continued.current === page)
      return;
    continued.current = page;
    setPaging({ after: page, state: { kind: 'loading' } });
    let state = IDLE;
    try {
      const more = await load(page);
      if (shown.current === page && !beginning.current) show(join(page, more));
    } catch (error) {
      state = { kind: 'failed', error };
    }
    if (continued.current !== page) return; // another list's page is on its way
    continued.current = undefined;
    setPaging({ after: page, state });
  };

  return {
    loaded,
    reload,
    show,
    paging: paging && paging.after === page ? paging.state : IDLE,
    loadMore: () => void loadMore(),
  };
}
