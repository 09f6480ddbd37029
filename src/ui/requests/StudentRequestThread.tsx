/*
 * Shows a member's request to a group's team and turns, in the same place, into the chat that came
 * of it. Each render finds the request in the store, derives the thread from it and works out a
 * target room. `useServerHandoff` takes that target, and once it is accepted `ChatHistory`
 * replaces the whole frame. Until then the frame holds the banner, the texts and, at the bottom, a
 * notice, the composer or nothing. Sending and withdrawing go through the private requests store.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { t } from '@/i18n';
import { dateTime } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { privateRequestError, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { ChatHistory } from '../chat/ChatHistory';
import { useClockUntil } from '../chat/use-clock-until';
import { toast, useChange } from '../kit';
import { BottomNotice } from './BottomNotice';
import { takeDraftAlong } from './drafts';
import { HandoffNotice } from './HandoffNotice';
import { privateContactLabel } from './private-contact-label';
import { RequestComposer } from './RequestComposer';
import { RequestConfirmation } from './RequestConfirmation';
import { type BannerLine, RequestFrame } from './RequestFrame';
import { handoffTarget, shownRequest, type StudentThread, studentThread } from './student-thread';
import { tellFailure } from './tell-failure';
import { useServerHandoff } from './use-server-handoff';

const operations = () => useOwnPrivateRequestsStore.getState();

export interface StudentRequestThreadProps {
  /** The group whose team is written to. */
  chatId: string;
  /** '' for the group's newest request. */
  requestId: string;
  /** A private chat that is over, and doesn't take the thread's place. */
  closedRoom?: string;
}

/** A member's private request to a group's team; once it is approved, the chat that came of it. */
export function StudentRequestThread({ chatId, requestId, closedRoom }: StudentRequestThreadProps) {
  const group = useStore(({ chats }) => chats[chatId]);
  const me = useStore((state) => state.me);
  const { requests, chats, queue, failureByChat } = useOwnPrivateRequestsStore();

  // Starts true when no request is named. A send that doesn't belong to a pending request also
  // turns it on, since the page would otherwise stay with the request it was opened for.
  const [followsLatest, setFollowsLatest] = useState(!requestId);
  const shown = { chatId, requestId, followsLatest };
  const request = shownRequest(requests, shown);
  const thread = studentThread(request, { group, me, queue }, chatId);
  const { isPending, isWaiting, canSend, retryAt, rows, isFull } = thread;
  const [seenPending, setSeenPending] = useState<string>();
  // Remembers the request that was pending on this screen, so that `handoffTarget` can tell
  // whether its pending state was seen here. Setting state during a render is allowed here because
  // the condition is false on the next pass.
  if (isPending && request?.id !== seenPending) setSeenPending(request?.id);
  const now = useClockUntil(retryAt);

  const isOpen = useStore(
    (state) => state.chats[request?.support_chat_id ?? '']?.support?.status === 'open',
  );
  const [room, setRoom] = useState<string | null>(null);
  // A room already entered wins over the computed target, so a later change of the request can't
  // move the member out of it.
  const target =
    room ??
    handoffTarget(request, shown, {
      chats,
      closedRoom,
      isOpen,
      wasSeenPending: seenPending !== undefined && seenPending === request?.id,
    });
  const handoff = useServerHandoff(chatId, target, 'student');
  // A chat that one is in stays, also when it closes.
  const entered = handoff.accepted ? target : null;
  // Feeds the accepted target back into `room`. Once both are equal the updates stop; if the
  // handoff is no longer accepted, `room` returns to null and the target is computed afresh.
  if (entered !== room) setRoom(entered);
  useEffect(() => {
    if (entered) takeDraftAlong(chatId, entered);
  }, [chatId, entered]);

  // The empty dependency list keeps the callback the same, so the refresh runs on each focus and
  // not after every render.
  useFocusEffect(useCallback(() => void operations().refresh(), []));

  const [isAsking, setAsking] = useState(false);
  const [isWithdrawing, change] = useChange();
  // Needs access, a request that is still pending or waiting, and no room to move to.
  const canWithdraw = canSend && (isPending || isWaiting) && !target;
  // Closes the question if the request was decided while it was open, but leaves the sheet alone
  // during a withdrawal, when it shows the progress.
  if (isAsking && !canWithdraw && !isWithdrawing) setAsking(false);

  // Has to stay below the last hook, or entering the room would change the number of hooks called.
  if (entered) return <ChatHistory id={entered} inPlace />;

  // Null tells `enqueue` and `cancel` that there is no pending request to name.
  const pendingId = isPending ? request?.id : null;
  const send = async (text: string) => {
    await operations().enqueue(chatId, text, pendingId);
    if (!isPending) setFollowsLatest(true);
  };
  const withdraw = () =>
    change(() => operations().cancel(chatId, pendingId), {
      done: () => {
        setAsking(false);
        toast(t('privateRequests.cancelled'));
      },
      failed: tellFailure,
    });

  return (
    <>
      <RequestFrame
        chatId={chatId}
        title={privateContactLabel(group)}
        subtitle={group ? chatTitle(group) : t('privateRequests.title')}
        avatar={group?.avatar}
        rows={rows}
        mine
        banner={bannerOf(thread, request, now, failureByChat[chatId])}
        actions={
          canWithdraw
            ? [
                {
                  icon: 'close',
                  title: t('privateRequests.withdraw'),
                  danger: true,
                  onPress: () => setAsking(true),
                },
              ]
            : []
        }
      >
        {target ? (
          <HandoffNotice {...handoff} />
        ) : !canSend ? (
          <NoAccess chatId={chatId} />
        ) : isFull ? (
          <BottomNotice label={t('privateRequests.pendingLimit')} />
        ) : isWithdrawing || retryAt > now ? null : (
          <RequestComposer chatId={chatId} onSend={send} />
        )}
      </RequestFrame>
      <RequestConfirmation
        open={isAsking}
        title={t('privateRequests.withdraw')}
        description={t('privateRequests.withdrawHelp')}
        busy={isWithdrawing}
        onClose={() => setAsking(false)}
        onConfirm={() => void withdraw()}
      />
    </>
  );
}

function bannerOf(
  { isPending, isWaiting, canSend, retryAt }: StudentThread,
  request: PrivateRequestRecord | undefined,
  now: number,
  failure: string | undefined,
): BannerLine[] {
  // Ends with one to three lines: the pending or waiting state if there is one, exactly one line
  // from the chain below, and the last failure if there is one.
  const lines: BannerLine[] = [];
  if (isPending) lines.push({ text: t('privateRequests.pending'), strong: true });
  else if (isWaiting) lines.push({ text: t('privateRequests.awaitingConnection'), strong: true });

  // Leads to the lines about an earlier outcome. With `retryAt` an hour ahead the banner names
  // that time, after it has passed the member may ask again, and with 0 the status decides between
  // "cancelled" and the introduction.
  const isDecided = canSend && !isPending && !isWaiting;
  if (!canSend) lines.push({ text: t('privateRequests.disabled') });
  else if (isDecided && retryAt > now) {
    lines.push({ text: t('privateRequests.rejectedUntil', { date: shortDate(retryAt) }) });
  } else if (isDecided && retryAt > 0) lines.push({ text: t('privateRequests.canAskAgain') });
  else if (isDecided && request?.status === 'cancelled') {
    lines.push({ text: t('privateRequests.cancelled') });
  } else lines.push({ text: t('privateRequests.intro') });

  if (failure) {
    // The store keeps only the failure's code, so it is wrapped in an `ApiError` to get its text
    // from the shared function.
    lines.push({ text: privateRequestError(new ApiError(0, failure)), strong: true });
  }
  return lines;
}

const shortDate = (time: number): string =>
  dateTime(time, { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' });

/** The member can't write to the team, or it isn't known yet. */
function NoAccess({ chatId }: { chatId: string }) {
  // Tells a missing permission from a group that hasn't arrived yet. Only an unknown group shows
  // the loading text or, after an error, the retry; a refresh with a known group leaves the
  // "disabled" text in place.
  const isKnown = useStore(({ chats }) => !!chats[chatId]);
  const { loading, error } = useOwnPrivateRequestsStore();
  const isLoading = loading && !isKnown;
  return (
    <BottomNotice
      label={t(isLoading ? 'privateRequests.loadingStatus' : 'privateRequests.disabled')}
      loading={isLoading}
      onRetry={error !== null && !isKnown ? () => void operations().refresh() : undefined}
    />
  );
}
