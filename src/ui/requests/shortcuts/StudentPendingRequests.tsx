/*
 * Lists the groups to whose team the member has an undecided request or unsent text, one pressable
 * row each. Server requests and the store's queue meet in pendingItems, which yields one item per
 * group. The rows follow the groups remembered in state rather than the current items, so a group
 * whose item is gone still has a place in which its row can close.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { canSendPrivateRequest, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import { openStudentRequest } from '@/lib/private-requests/preview';
import { useStore } from '@/lib/store';
import { ChatListRow } from '../../chat-row';
import { GrowIn } from '../../kit';
import { lastText } from '../last-text';
import { pendingItems, type PendingRequestItem } from './pending-items';
import { usePendingRequests } from './use-pending-requests';

/** Above a member's chats: messages to teams that wait for an answer. */
export function StudentPendingRequests() {
  const account = useStore(({ me }) => me?.id);
  // The key remounts the list when the account changes, so the remembered groups and times of one
  // member don't carry over to the next.
  return account === undefined ? null : <PendingRequests key={account} />;
}

function PendingRequests() {
  const items = pendingItems(
    usePendingRequests(),
    useOwnPrivateRequestsStore(({ queue }) => queue),
  );
  // The items of the first render, kept unchanged: rows that were there from the start are marked
  // as still, later ones are not.
  const [first] = useState(items);
  /** When each group was last written to. Kept while a group's row disappears. */
  const [times, setTimes] = useState<Readonly<Record<string, number>>>({});
  // Setting state while rendering makes React render again at once. It ends because each item's
  // time then equals the stored one, which needs pendingItems to give a group only once.
  if (items.some(({ chatId, time }) => times[chatId] !== time)) {
    setTimes({ ...times, ...Object.fromEntries(items.map(({ chatId, time }) => [chatId, time])) });
  }
  // With times { a: 10, b: 20 } and a sole item a of time 30, times becomes { a: 30, b: 20 }: a
  // moves above b, and b stays listed without an item.
  const groups = Object.keys(times).sort((a, b) => times[b]! - times[a]!);
  return groups.map((id) => (
    <GroupPlace
      key={id}
      chatId={id}
      item={items.find(({ chatId }) => chatId === id)}
      wasThere={first.some(({ chatId }) => chatId === id)}
    />
  ));
}

interface GroupPlaceProps {
  chatId: string;
  item: PendingRequestItem | undefined;
  wasThere: boolean;
}

/** Animates the row in and out. Shown only while the member may write to the group's team. */
function GroupPlace({ chatId, item, wasThere }: GroupPlaceProps) {
  const maySend = useStore(({ chats }) => canSendPrivateRequest(chats[chatId]));
  return (
    <GrowIn isStill={wasThere} isOpen={maySend && item !== undefined}>
      {item && <PendingRequestRow item={item} />}
    </GrowIn>
  );
}

export function PendingRequestRow({ item }: { item: PendingRequestItem }) {
  const { chatId, queued, request, time } = item;
  const title = useStore(({ chats }) => chats[chatId] && chatTitle(chats[chatId]));
  const avatar = useStore(({ chats }) => chats[chatId]?.avatar);
  // A group that the store lacks has no title, so its row is left out. The check stands after the
  // hooks, which must run in every render.
  if (title === undefined) return null;
  // Unsent text for a new request has no request id yet, so the group's id stands in.
  const id = `request-${request?.id ?? chatId}`;
  return (
    <ChatListRow
      id={id}
      chat={{
        id,
        title,
        avatar,
        kind: 'group',
        muted: false,
        pinned: false,
        unread: 0,
        last_text: queued?.text || (request && lastText(request)) || t('privateRequests.pending'),
        last_sender: '',
        last_at: time,
      }}
      seed={chatId}
      tag={t('privateRequests.badge')}
      sensitive
      onPress={() => openStudentRequest(chatId, request?.id)}
    />
  );
}
