/*
 * Shows a member's request to a group's team and decides what can be done below it: write, wait,
 * try again or move on to the private chat. The store's requests and queue go through shownRequest
 * and studentThread, whose result feeds the rows, the banner and the bottom area. A text that is
 * sent goes to the store's queue and comes back from there as a row. Once usePrivateRoom reports
 * an entered chat, Handover puts that chat in the thread's place.
 */
import { useFocusEffect } from 'expo-router/react-navigation';
import { useState } from 'react';
import { t } from '@/i18n';
import { dateTime } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { privateRequestError, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { Failure, useClockUntil, useIsLate } from '../../kit';
import { privateContactLabel } from '../private-contact-label';
import { usePendingRequests } from '../shortcuts/use-pending-requests';
import { BottomNotice } from '../thread/BottomNotice';
import { HandoffNotice } from '../thread/HandoffNotice';
import { Handover } from '../thread/Handover';
import { type BannerLine, RequestFrame } from '../thread/RequestFrame';
import { RequestComposer } from './RequestComposer';
import { shownRequest, type StudentThread, studentThread } from './student-thread';
import { usePrivateRoom } from './use-private-room';
import { useRequestWithdrawal } from './use-request-withdrawal';

/**
 * Returns nothing because useFocusEffect takes a returned value for a cleanup function. Being
 * defined once, it also doesn't restart the effect with each render.
 */
const refresh = (): void => void useOwnPrivateRequestsStore.getState().refresh();

/** After this long, the user can write even if the server hasn't answered. */
const PATIENCE_MS = 3_000;

export interface StudentRequestThreadProps {
  /** The group whose team is written to. */
  chatId: string;
  /** '' for the group's newest request. */
  requestId: string;
  /** A closed private chat, which must not replace the thread. */
  closedRoom?: string;
}

/** A member's private request to a group's team. Once accepted, its chat replaces it. */
export function StudentRequestThread({ chatId, requestId, closedRoom }: StudentRequestThreadProps) {
  const group = useStore(({ chats }) => chats[chatId]);
  const me = useStore((state) => state.me);
  const own = useOwnPrivateRequestsStore();
  const { requests, queue, failureByChat, enqueue, loaded, error } = own;
  useFocusEffect(refresh);

  // Without an id in the route, the thread follows the group's newest request from the start.
  const [followsLatest, setFollowsLatest] = useState(!requestId);
  const shown = { chatId, requestId, followsLatest };
  const request = shownRequest(requests, shown);
  // `target` already ends writing and withdrawing; `entered` follows once the handoff is accepted,
  // and only that makes Handover load the chat.
  const { target, entered, handoff } = usePrivateRoom(request, shown, closedRoom);

  const thread = studentThread(request, { group, me, queue, target }, chatId);
  const { isPending, isWaiting, canSend, retryAt, isFull } = thread;
  const now = useClockUntil(retryAt);
  // Null means that a text or a withdrawal concerns a new request, not one that the server holds
  // as pending.
  const pendingId = (isPending && request?.id) || null;
  const canWithdraw = canSend && (isPending || isWaiting) && !target;
  const { actions, isWithdrawing, sheet } = useRequestWithdrawal(chatId, pendingId, canWithdraw);

  // The server hasn't said yet whether there is a request.
  const isUnknown = !loaded && error === null && !isWaiting;
  const isLate = useIsLate(isUnknown, PATIENCE_MS);
  // Before the first answer this also covers requests kept from the last start. A failed load is
  // thus shown as missing content only if there is a sign of a request: one of these or an id in
  // the route.
  const isWritten = usePendingRequests().some(({ parent_chat_id }) => parent_chat_id === chatId);
  const isMissing = !loaded && error !== null && (isWritten || !!requestId);

  // A text written after a decision starts a new request. The thread must then follow the newest
  // one, or it would stay on the decided request named in the route.
  const send = async (text: string) => {
    await enqueue(chatId, text, pendingId);
    if (!isPending) setFollowsLatest(true);
  };

  // The order of the cases below the thread matters: a known private chat outranks all else, and
  // lacking access outranks the limit. During a withdrawal or a retry wait the area is empty. An
  // unknown status holds the composer back for 3 seconds at most, and unsent text on the device
  // lifts that wait at once.
  return (
    <Handover chatId={entered}>
      <RequestFrame
        chatId={chatId}
        title={privateContactLabel(group)}
        subtitle={group ? chatTitle(group) : t('privateRequests.title')}
        avatar={group?.avatar}
        rows={thread.rows}
        missing={
          isMissing ? (
            <Failure reason={errText(error)} retry={refresh} isTrying={own.loading} />
          ) : undefined
        }
        mine
        banner={bannerOf(thread, request, now, failureByChat[chatId])}
        actions={actions}
      >
        {target ? (
          <HandoffNotice {...handoff} />
        ) : !canSend ? (
          <NoAccess chatId={chatId} />
        ) : isFull ? (
          <BottomNotice label={t('privateRequests.pendingLimit')} />
        ) : isWithdrawing || retryAt > now ? null : isUnknown && !isLate ? (
          <BottomNotice label={t('privateRequests.loadingStatus')} loading />
        ) : (
          <RequestComposer chatId={chatId} onSend={send} />
        )}
      </RequestFrame>
      {sheet}
    </Handover>
  );
}

/** The request's status, and the reason if its unsent messages were dropped. */
function bannerOf(
  { isPending, isWaiting, canSend, retryAt }: StudentThread,
  request: PrivateRequestRecord | undefined,
  now: number,
  failure: string | undefined,
): BannerLine[] {
  const lines: BannerLine[] = [];
  if (isPending) lines.push({ text: t('privateRequests.pending'), strong: true });
  else if (isWaiting) lines.push({ text: t('privateRequests.awaitingConnection'), strong: true });

  // Also true if there is no request at all; retryAt is then 0 and the chain below ends at the
  // intro.
  const isDecided = canSend && !isPending && !isWaiting;
  // Adds exactly one line. If retryAt is 5000, a decided request shows the date at now = 4000 and
  // that the member can ask again at now = 6000. Pending and waiting threads get the intro below
  // their status.
  if (!canSend) lines.push({ text: t('privateRequests.disabled') });
  else if (isDecided && retryAt > now) {
    lines.push({ text: t('privateRequests.rejectedUntil', { date: shortDate(retryAt) }) });
  } else if (isDecided && retryAt > 0) lines.push({ text: t('privateRequests.canAskAgain') });
  else if (isDecided && request?.status === 'cancelled') {
    lines.push({ text: t('privateRequests.cancelled') });
  } else lines.push({ text: t('privateRequests.intro') });

  // The store keeps only a string for the failure, so it is wrapped as an ApiError to get its text
  // from privateRequestError, as tellFailure does.
  if (failure) {
    lines.push({ text: privateRequestError(new ApiError(0, failure)), strong: true });
  }
  return lines;
}

const shortDate = (time: number): string =>
  dateTime(time, { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' });

/** Shown if the member can't write to the team, and until that is known. */
function NoAccess({ chatId }: { chatId: string }) {
  const isKnown = useStore(({ chats }) => !!chats[chatId]);
  const { loading, error } = useOwnPrivateRequestsStore();
  // A group missing from the store may still arrive, so it shows as loading or, after an error,
  // offers a retry. For a known group the refusal stands, without either.
  const isLoading = loading && !isKnown;
  return (
    <BottomNotice
      label={t(isLoading ? 'privateRequests.loadingStatus' : 'privateRequests.disabled')}
      loading={isLoading}
      onRetry={error !== null && !isKnown ? refresh : undefined}
    />
  );
}
