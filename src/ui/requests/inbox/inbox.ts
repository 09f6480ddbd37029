import { createStore, type StoreApi } from 'zustand';
import { isDenied } from '@/lib/api-error';
import { getTeamPrivateRequests } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';
import { mayStandIn } from '../decided';
import { otherList, type ReviewList } from '../look-up-review';
import { tabs } from './lists';

export const INBOX_PAGE_SIZE = 30;

export interface InboxPage {
  requests: readonly PrivateRequestRecord[];
  /** The cursor of the next page; null at the end. */
  next: string | null;
  /** The number of loaded pages. A refresh loads as many, so that the list never shrinks. */
  depth: number;
}

export interface InboxState {
  /** Only lists that have been loaded. */
  pages: Partial<Record<ReviewList, InboxPage>>;
  counts: Partial<Record<ReviewList, number>>;
  /** What failed last, if the user should know. */
  failed: 'refresh' | 'page' | null;
  error?: unknown;
  /** The user pulled to refresh, and is waiting. */
  isPulled: boolean;
  isLoadingMore: boolean;
}

const EMPTY = { pages: {}, counts: {} };

export type Inbox = StoreApi<InboxState>;

/** The loaded requests to a team. They outlive the visits of the screen. */
export const createInbox = (): Inbox =>
  createStore(() => ({ ...EMPTY, failed: null, isPulled: false, isLoadingMore: false }));

/** Removes duplicates: each request keeps its first position and its latest data. */
const merge = (...lists: (readonly PrivateRequestRecord[])[]): PrivateRequestRecord[] => [
  ...new Map(lists.flat().map((request) => [request.id, request])).values(),
];

/** Removes requests that the user has decided meanwhile. */
function withoutDecided({ pages, counts }: InboxState): Pick<InboxState, 'pages' | 'counts'> {
  const left = { pages: { ...pages }, counts: { ...counts } };
  for (const tab of tabs) {
    const page = pages[tab];
    if (!page) continue;
    const requests = page.requests.filter(({ id }) => mayStandIn(tab, id));
    left.pages[tab] = { ...page, requests };
    left.counts[tab] = (counts[tab] ?? 0) - (page.requests.length - requests.length);
  }
  return left;
}

export interface InboxVisit {
  /** Reloads the loaded part of the list. `isPulled`: the user asked for it. */
  refresh: (isPulled?: boolean) => void;
  loadMore: () => void;
  /** Later answers change nothing. */
  end: () => void;
}

/** Starts a visit to one of the lists, of one group or of all. One load runs at a time. */
export function visitInbox(inbox: Inbox, tab: ReviewList, groupId?: string): InboxVisit {
  let isLive = true;
  let isBusy = false;
  let rerun: 'none' | 'silent' | 'pulled' = 'none';
  const start = { failed: null, isPulled: false, isLoadingMore: false };
  inbox.setState((old) => ({ ...withoutDecided(old), ...start }));

  const fetchPage = (status: ReviewList, limit: number, cursor?: string | null) =>
    getTeamPrivateRequests(groupId, { status, limit, cursor });

  function show(page: InboxPage, counts: InboxState['counts']): void {
    if (!isLive) return;
    inbox.setState((old) => ({
      pages: { ...old.pages, [tab]: page },
      counts: { ...old.counts, ...counts },
      failed: null,
    }));
  }

  function fail(error: unknown, what: 'refresh' | 'page', isAsked: boolean): void {
    if (!isLive) return;
    if (isDenied(error)) inbox.setState({ ...EMPTY, failed: 'refresh', error });
    else if (isAsked || !inbox.getState().pages[tab]) inbox.setState({ failed: what, error });
  }

  async function run(what: 'refresh' | 'page', isAsked: boolean, load: () => Promise<void>) {
    isBusy = true;
    try {
      await load();
    } catch (error) {
      fail(error, what, isAsked);
    }
    isBusy = false;
    if (!isLive) return;
    inbox.setState({ isLoadingMore: false });
    const next = rerun;
    rerun = 'none';
    if (next === 'none') inbox.setState({ isPulled: false });
    else refresh(next === 'pulled');
  }

  async function reload(): Promise<void> {
    const target = inbox.getState().pages[tab]?.depth ?? 1;
    const other = otherList(tab);
    const otherCount = fetchPage(other, 1).then(
      ({ count }) => ({ [other]: count }),
      () => ({}), // the last known one stays
    );
    let page: InboxPage = { requests: [], next: null, depth: 0 };
    let count = 0;
    do {
      const answer = await fetchPage(tab, INBOX_PAGE_SIZE, page.next);
      if (!isLive) return;
      page = {
        requests: merge(page.requests, answer.requests),
        next: answer.next_cursor || null,
        depth: page.depth + 1,
      };
      count = answer.count;
    } while (page.next !== null && page.depth < target);
    show(page, { [tab]: count, ...(await otherCount) });
  }

  function refresh(isPulled = false): void {
    if (isPulled) inbox.setState({ isPulled: true });
    if (!isBusy) void run('refresh', isPulled, reload);
    else if (isPulled) rerun = 'pulled';
    else if (rerun === 'none') rerun = 'silent';
  }

  function loadMore(): void {
    const page = inbox.getState().pages[tab];
    if (isBusy || !page?.next) return;
    inbox.setState({ isLoadingMore: true, failed: null });
    void run('page', true, async () => {
      const answer = await fetchPage(tab, INBOX_PAGE_SIZE, page.next);
      const requests = merge(page.requests, answer.requests);
      const next = answer.next_cursor || null;
      show({ requests, next, depth: page.depth + 1 }, { [tab]: answer.count });
    });
  }

  return {
    refresh,
    loadMore,
    end: () => {
      isLive = false;
    },
  };
}
