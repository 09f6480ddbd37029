import { useEffect, useRef, useState } from 'react';
import { type Load, type LoadOptions, useFirstLoad } from '../loading/use-load';

/** The state of the next page. */
type Paging = { kind: 'idle' } | { kind: 'loading' } | { kind: 'failed'; error: unknown };
const IDLE: Paging = { kind: 'idle' };

interface PageLike {
  /** The start of the next page; null or absent after the last one. */
  next?: unknown;
}

export interface Pages<Page> extends Omit<Load<Page>, 'edit'> {
  paging: Paging;
  /** Does nothing at the end of the list, or while another page is loading. */
  loadMore: () => void;
}

/**
 * A list that loads page by page and begins as `useLoad` does. When the first page is loaded again,
 * further pages that are under way are dropped, since they belong to the old list.
 */
export function usePages<Page extends PageLike>(
  key: string | null,
  /** Loads the page after `before` or, without it, the first one. */
  load: (before?: Page) => Promise<Page>,
  join: (shown: Page, more: Page) => Page,
  options?: LoadOptions,
): Pages<Page> {
  /** The newest request for a first page. It blocks further pages; an older one doesn't. */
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
    if (continued.current !== page) return; // a page of another list is loading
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
