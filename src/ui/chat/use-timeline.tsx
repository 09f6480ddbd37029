/*
 * Turns either the chat's message window in the store or the history of the chosen senders into
 * rows, and derives from them what the list needs: its starting row, its loaders and what it shows
 * when empty. The source stays undefined until there is something to show, and then the settings
 * are undefined too. The rows, with any space row on top, are built first, because the starting
 * row and the hidden end are worked out from them.
 */
import { usePrefs } from '@/lib/prefs';
import { isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord, MeRecord } from '@/lib/records';
import { loadNewer, loadOlder, useStore } from '@/lib/store';
import { ChatSkeleton } from './ChatSkeleton';
import type { SenderScopeState } from './people/use-sender-scope';
import { startingRow, type TimelineModel } from './timeline-model';
import { buildTimelineRows, firstUnreadSeq, isAnchoredAtUnread, spaceRow } from './timeline-rows';
import { AllHidden, EmptyChat, EmptyScope, HistoryFailure, OlderOfScope } from './TimelineStates';
import { useDeparture } from './use-departure';
import { hiddenEnd } from './viewport-rules';

interface TimelineInput {
  chat: ChatRecord;
  me: Pick<MeRecord, 'id' | 'username'> | null;
  blocked: ReadonlySet<string>;
  scope: SenderScopeState;
  /** Space needed above the oldest message. */
  space: number;
}

/** The rows of the chat on screen, and all that decides how the list shows them. */
export function useTimeline({ chat, me, blocked, scope, space }: TimelineInput) {
  const { id } = chat;
  // A window that is still opening counts as open if unsent messages may be shown meanwhile.
  // `lacksHistory` is then true as well.
  const isOpen = useStore(
    ({ openChatId, openingWindow, showsUnsent, entry: entries }) =>
      openChatId === id && (!openingWindow || showsUnsent) && !!entries[id],
  );
  const lacksHistory = useStore((state) => state.openChatId === id && state.openingWindow);
  const messages = useStore(({ msgs }) => msgs[id]);
  const hasOlder = useStore((state) => !!state.hasOlder[id]);
  const hasNewer = useStore((state) => !!state.hasNewer[id]);
  const entry = useStore((state) => state.entry[id]);
  const windowAnchor = useStore((state) => state.windowAnchor[id] ?? null);
  const revision = useStore((state) => state.windowRevision[id] ?? 0);
  const hasFailed = useStore((state) => !!state.windowError[id]);
  const isDeparting = useDeparture();
  const hidden = usePrefs(({ hiddenSenders }) => hiddenSenders[id]);

  const { key: scopeKey, history } = scope;
  const isScoped = scopeKey !== '';
  // A scope ignores the store's messages, even before its own history has been published.
  const source = isScoped ? history?.messages : isOpen ? messages : undefined;
  const atUnread = !isScoped && isAnchoredAtUnread(entry, windowAnchor);
  const reader = { blocked, hidden, chat, me };
  const built = buildTimelineRows({
    ...reader,
    messages: source ?? [],
    firstUnread: isScoped ? undefined : firstUnreadSeq(entry, chat.cleared_seq),
    lastUnread: entry?.lastSeq,
    anchored: atUnread,
    isDeparting,
  });
  // Waits until the oldest message is loaded, since older pages would otherwise be inserted below
  // the space. A list without rows gets none, so that it still counts as empty.
  const hasSpace = space > 0 && !isScoped && !hasOlder && built.length > 0;
  const rows = hasSpace ? [spaceRow(space), ...built] : built;

  // Sums up what affects which messages the user may see. The blocked ids are sorted because a set
  // keeps its order of insertion: b, a and a, b must give the same string.
  const access = JSON.stringify([
    id,
    chat.role,
    chat.private_to,
    chat.cleared_seq,
    isProtectedChat(chat, id),
    !!chat.locked_content,
    [...blocked].sort(),
    hidden ?? null,
  ]);
  // Null stands for the newest end, where a scope also starts.
  const anchor = isScoped ? null : windowAnchor;
  const atEnd = anchor === null;

  const loadOlderOfScope = () => {
    const loader = scope.loader.current;
    // After a change of scope the loader may already belong to another key; its pages must not be
    // requested with this history's cursor.
    if (!history || loader?.key !== history.key) return;
    // Without a cursor there is nothing older to load, unless the last attempt failed: then it is
    // repeated, even if it was the first page.
    if (history.before !== undefined || history.failed) void loader.next(history.before);
  };
  // The empty states are tested in order: a failure comes before missing history, and loaded
  // messages without a visible row count as hidden while older ones exist.
  const settings: TimelineModel['props'] = {
    rows,
    start: startingRow({ rows, anchor, atUnread }),
    fromEnd: atEnd,
    follows: !isScoped && !hasNewer,
    isWhole: !isScoped && !hasOlder && !hasNewer,
    // After a failure in a scope, scrolling doesn't try again; that is left to `onOlder` in the
    // header or the empty state.
    older: () => {
      if (isScoped) {
        if (!history?.failed) loadOlderOfScope();
      } else if (hasOlder) void loadOlder(id);
    },
    // Reads the store at the time of the call, as the rendered `hasNewer` may be out of date by
    // then.
    newer: () => {
      if (!isScoped && useStore.getState().hasNewer[id]) void loadNewer(id);
    },
    header: isScoped ? <OlderOfScope history={history} onOlder={loadOlderOfScope} /> : undefined,
    empty: isScoped ? (
      <EmptyScope history={history} onOlder={loadOlderOfScope} />
    ) : hasFailed ? (
      <HistoryFailure chatId={id} />
    ) : lacksHistory ? (
      <ChatSkeleton />
    ) : source?.[0] && hasOlder ? (
      <AllHidden firstSeq={source[0].seq} onOlder={() => void loadOlder(id)} />
    ) : (
      <EmptyChat chat={chat} />
    ),
  };

  return {
    reader,
    rows,
    settings: source && settings,
    key: JSON.stringify([revision, scopeKey, access]),
    access,
    revision,
    atEnd,
    hasNewer,
    lacksHistory,
    hiddenEnd: isScoped ? [] : hiddenEnd(rows, source ?? []),
    // Also true while the history is missing, so that a jump to a message waits for it.
    hasFailed: !isScoped && (hasFailed || (isOpen && lacksHistory)),
    windowAnchor,
    entryAnchor: entry?.anchor,
  };
}

export type Timeline = ReturnType<typeof useTimeline>;
