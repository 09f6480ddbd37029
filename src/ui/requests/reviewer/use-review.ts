/*
 * Keeps a reviewer's view of one request up to date and sends the decisions on it. While the
 * screen is focused and nothing is being sent, a watch searches the team's lists and moves
 * `review` between its kinds; 'approved' and 'over' end the watch. `decide` pauses it, sends
 * through `send` and sets the new kind from the outcome. An approval with an unclear outcome stays
 * in the `approval` ref, and the next search uses it to find the chat that was opened.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { TextKey } from '@/i18n';
import { ApiError, badAnswer, isDenied } from '@/lib/api-error';
import { decided, isDecided } from '@/lib/deeds';
import {
  canReviewPrivateRequests,
  invalidatePrivateRequests,
  reviewPrivateRequest,
} from '@/lib/private-requests';
import { clearRequestPreview, requestPreview } from '@/lib/private-requests/preview';
import type { PrivateRequestRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { tellUndecided } from '../../common/tell-undecided';
import { useChange, useScreenFocus } from '../../kit';
import { noteDecision } from '../decided';
import { lookupReview, type ReviewList } from '../look-up-review';
import { oneAtATime } from '../one-at-a-time';
import { tellFailure } from '../tell-failure';
import { watchRequests } from '../watch-requests';
import { type Approval, approvalOf, findApproved } from './lost-approval';

const LOOK_AGAIN_MS = 15_000;

/** What a reviewer's screen knows of a request. */
export type Review =
  | { kind: 'looking' }
  | { kind: 'failed'; error: unknown }
  /** The server refused the decision, so the request is searched for again. */
  | { kind: 'doubtful' }
  | { kind: 'open'; request: PrivateRequestRecord }
  | { kind: 'approved'; request: PrivateRequestRecord; supportId: string }
  | { kind: 'over'; words: TextKey };

export type Decision = 'accept' | 'hold' | 'reject';

/**
 * Errors other than `ApiError` have no status and match nothing.
 */
const hasStatus = (error: unknown, ...statuses: number[]): boolean =>
  error instanceof ApiError && statuses.includes(error.status);

/** Sends a decision; returns the id of the chat that an approval opens. */
async function send(request: PrivateRequestRecord, action: Decision, block: boolean) {
  const { id, parent_chat_id: chatId } = request;
  const answer = await reviewPrivateRequest(
    chatId,
    id,
    { action, block: block || undefined },
    {
      // Notes the reviewer's chats before the approval, so that `findApproved` can tell a new one
      // from the old ones.
      before: () => approvalOf(request),
      made: async (approval) => {
        // The search counts as current whatever happens to the screen, because the outcome matters
        // even after the user has left it.
        const waiting = await lookupReview(chatId, id, 'pending', () => true);
        // The request is still listed. Only a hold can have been made in that case, and only if
        // the request is now held; for the rest, null says that the decision wasn't made.
        if (waiting) return action === 'hold' && waiting.held ? {} : null;
        // The request has left the lists. An approval is ours if its new chat is found; otherwise
        // `decided()` stands for a decision whose maker is unknown.
        const supportId = action === 'accept' ? await findApproved(approval) : null;
        return supportId === null ? decided() : { chat_id: supportId };
      },
    },
  );
  // A hold that `made` confirmed answers with an empty object, so there may be no `chat_id`.
  const supportId = answer && 'chat_id' in answer ? answer.chat_id : undefined;
  // An approval always opens a chat: without its id, the answer isn't valid.
  if (action === 'accept' && !supportId) throw badAnswer();
  // Reached only after the checks above, so a failed decision changes neither the noted decisions
  // nor the cached lists.
  noteDecision(id, action === 'hold' ? 'held' : null);
  invalidatePrivateRequests(chatId);
  // Holding and rejecting open no chat and return an empty string, which `decide` doesn't use.
  return supportId ?? '';
}

/** Follows a request in the team's lists while the screen is focused, and decides it. */
export function useReview(chatId: string, requestId: string, firstList: ReviewList) {
  const account = useStore(({ me }) => me?.id ?? '');
  const mayReview = useStore(
    ({ chats }) => !!requestId && !!account && canReviewPrivateRequests(chats[chatId]),
  );
  // A preview shows the request at once, and the first search then confirms or replaces it.
  const [review, setReview] = useState<Review>(() => {
    const request = mayReview ? requestPreview(chatId, requestId, account) : undefined;
    return request ? { kind: 'open', request } : { kind: 'looking' };
  });
  // Also selects the list that the next search is told to start with.
  const [isHeld, setHeld] = useState(firstList === 'held');
  // Has no meaning but its change, which restarts the effect below.
  const [attempt, setAttempt] = useState(0);
  const [isDeciding, change] = useChange();
  const [decision, setDecision] = useState<Decision>('accept');

  /** An approval that was sent, until its outcome is known. */
  const approval = useRef<Approval>(null);

  const look = useEffectEvent(async (isCurrent: () => boolean) => {
    const request = await lookupReview(chatId, requestId, isHeld ? 'held' : 'pending', isCurrent);
    const sent = approval.current;
    // Gone from the lists after an approval was sent: its chat is looked up before the request is
    // called decided by somebody else.
    const supportId = !request && sent && isCurrent() ? await findApproved(sent) : null;
    // Checked again after the waiting: an outdated search must neither set the state nor use up
    // the approval.
    if (!isCurrent()) return;
    // Cleared only now. If the lookup above throws, the approval is kept for the next search.
    approval.current = null;
    if (request) {
      setHeld(request.held);
      setReview({ kind: 'open', request });
    } else if (sent && supportId) {
      setReview({ kind: 'approved', request: sent.request, supportId });
    } else setReview({ kind: 'over', words: 'privateRequests.alreadyDecided' });
  });
  const fail = useEffectEvent((error: unknown) => {
    // A passing failure doesn't take an open request off the screen; a denial does.
    if (review.kind !== 'open' || isDenied(error)) {
      setReview({ kind: 'failed', error });
    }
  });

  const isSettled = review.kind === 'approved' || review.kind === 'over';
  const isInFront = useScreenFocus();
  // A decision on its way stops the watch, so a search that began before it can't overwrite its
  // result. The watch starts again when the sending ends.
  const isWatching = isInFront && mayReview && !isSettled && !isDeciding;
  useEffect(() => {
    if (!isWatching) return undefined;
    let isLive = true;
    // Reads the store itself, not the values of the last render, so a change of account or a lost
    // right counts at once, even in the middle of a search.
    const isCurrent = () => {
      const { me, chats } = useStore.getState();
      return isLive && me?.id === account && canReviewPrivateRequests(chats[chatId]);
    };
    // Errors are caught inside because `oneAtATime` would stay marked as running after a throw,
    // and later calls would do nothing.
    const lookOnce = oneAtATime(async () => {
      try {
        await look(isCurrent);
      } catch (error) {
        if (isCurrent()) fail(error);
      }
      // The preview has served its purpose after a search, whether that succeeded or not.
      clearRequestPreview(requestId, account);
    });
    const end = watchRequests({ groupId: chatId, everyMs: LOOK_AGAIN_MS }, () => void lookOnce());
    return () => {
      isLive = false;
      end();
      clearRequestPreview(requestId, account);
    };
  }, [account, attempt, chatId, isHeld, isWatching, requestId]);

  const decide = (next: Decision, block = false) => {
    // Ignores presses that come after the request has stopped being open.
    if (!mayReview || review.kind !== 'open') return;
    const { request } = review;
    setDecision(next);
    // Taken before sending, since a list made later could already contain the new chat. Other
    // decisions clear what an earlier approval left.
    approval.current = next === 'accept' ? approvalOf(request) : null;
    void change(() => send(request, next, block), {
      done: (supportId) => {
        // A held request stays open and can still be accepted or rejected.
        if (next === 'hold') setHeld(true);
        else if (next === 'accept') setReview({ kind: 'approved', request, supportId });
        else {
          const words = block ? 'privateRequests.blocked' : 'privateRequests.rejected';
          setReview({ kind: 'over', words });
        }
      },
      failed: (error) => {
        // An approval that the network repeated is refused too: the search will show its outcome.
        const isAboutToShow = next === 'accept' && (hasStatus(error, 409) || isDecided(error));
        if (!isAboutToShow) (isDecided(error) ? tellUndecided : tellFailure)(error);
        // With these statuses the shown request may be out of date, so it is searched for again.
        // An approval refused with 409, for example, shows no error: it becomes 'doubtful', and
        // the search ends in 'approved' if the new chat exists. After a 500 the error is told, and
        // the request stays open for another try.
        if (!hasStatus(error, 403, 404, 409)) return;
        setReview({ kind: 'doubtful' });
        invalidatePrivateRequests(chatId);
      },
    });
  };

  return {
    mayReview,
    review,
    isHeld,
    /** The decision that is being sent. */
    deciding: isDeciding ? decision : null,
    decide,
    // Shows progress at once; the new attempt number restarts the watch.
    lookAgain: () => {
      setReview({ kind: 'looking' });
      setAttempt(attempt + 1);
    },
  };
}
