/*
 * Turns what `useReview` knows of a request into a screen: its messages, plus a bottom part that
 * offers the decision, follows the handoff to the new chat or says why nothing can be decided.
 * Accepting and holding are sent at once, while rejecting, blocking and reporting first open a
 * sheet. After an approval, the id of the new chat goes to `useServerHandoff`, and once that
 * reports it as accepted, `Handover` gets the id too.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { chatTitle, localizeDisplayName } from '@/i18n/server';
import { privateRequestError } from '@/lib/private-requests';
import { useStore } from '@/lib/store';
import { RequestConfirmation } from '../../common/RequestConfirmation';
import type { ReviewList } from '../look-up-review';
import { BottomNotice } from '../thread/BottomNotice';
import { HandoffNotice } from '../thread/HandoffNotice';
import { Handover } from '../thread/Handover';
import { RequestFrame } from '../thread/RequestFrame';
import { threadRows } from '../thread/thread-rows';
import { useServerHandoff } from '../thread/use-server-handoff';
import { RequestReport } from './RequestReport';
import { ReviewerActions } from './ReviewerActions';
import { type Review, useReview } from './use-review';

export interface ReviewerRequestThreadProps {
  /** The group that the request was sent to. */
  chatId: string;
  /**
   * With an empty id `useReview` denies the review, and the screen shows the notice for staff
   * only.
   */
  requestId: string;
  /** The list to search first. */
  initialTab: ReviewList;
}

/** A private request as the group's team sees it. Once accepted, its chat replaces it. */
export function ReviewerRequestThread(props: ReviewerRequestThreadProps) {
  const { chatId, requestId, initialTab } = props;
  const group = useStore(({ chats }) => chats[chatId]);
  const { mayReview, review, isHeld, deciding, decide, lookAgain } = useReview(
    chatId,
    requestId,
    initialTab,
  );
  // Not null only after an approval, which also makes the handoff notice take the place of the
  // buttons.
  const supportId = review.kind === 'approved' ? review.supportId : null;
  const handoff = useServerHandoff(chatId, supportId, 'coach');

  // One value for all sheets, so two can't be open together. 'reject' and 'block' share a
  // confirmation.
  const [sheet, setSheet] = useState<'reject' | 'block' | 'report' | null>(null);
  // Both are needed: `review` can still be 'open' after the user has lost the right to review.
  const mayAct = mayReview && review.kind === 'open';
  // Closes the sheet as soon as there is nothing left to decide, for example when a rejection has
  // succeeded and the review is 'over'. That is why confirming doesn't call `close`. After a
  // failure that leaves the review 'open', the sheet stays for another try.
  if (sheet && !mayAct) setSheet(null);
  const close = () => setSheet(null);

  // Just the 'open' and 'approved' kinds carry a request. For the others the thread has no rows
  // and the title is the general one.
  const request = 'request' in review ? review.request : undefined;
  // Without the right to review, the name and the avatar are hidden, even if the request is still
  // in memory.
  const student = mayReview ? request?.student : undefined;
  // Picks the words of the shared confirmation and is passed on as the `block` argument of
  // `decide`.
  const blocks = sheet === 'block';

  return (
    <Handover chatId={handoff.accepted ? supportId : null}>
      <RequestFrame
        chatId={chatId}
        title={student?.name ? localizeDisplayName(student.name) : t('privateRequests.title')}
        subtitle={group ? chatTitle(group) : (request?.parent_title ?? '')}
        avatar={student?.avatar}
        rows={
          mayReview && request
            ? threadRows(
                { id: student?.id ?? request.id, name: student?.name ?? '' },
                request.messages,
              )
            : []
        }
        mine={false}
        banner={[
          {
            text: t(isHeld ? 'privateRequests.heldReviewHelp' : 'privateRequests.readReceiptHelp'),
          },
        ]}
        actions={
          mayAct && !deciding
            ? [
                {
                  icon: 'block',
                  title: t('privateRequests.rejectBlock'),
                  danger: true,
                  onPress: () => setSheet('block'),
                },
                {
                  icon: 'flag',
                  title: t('privateRequests.reportTitle'),
                  // Reporting leaves the review 'open', so the buttons are still there when the
                  // sheet closes.
                  onPress: () => setSheet('report'),
                },
              ]
            : []
        }
      >
        {supportId !== null ? (
          <HandoffNotice {...handoff} />
        ) : mayAct ? (
          <ReviewerActions
            busy={deciding}
            held={isHeld}
            accept={() => decide('accept')}
            hold={() => decide('hold')}
            reject={() => setSheet('reject')}
          />
        ) : (
          <BottomNotice
            label={mayReview ? standingOf(review) : t('privateRequests.staffOnly')}
            loading={mayReview && review.kind === 'looking'}
            onRetry={mayReview && review.kind === 'failed' ? lookAgain : undefined}
          />
        )}
      </RequestFrame>
      <RequestConfirmation
        open={sheet === 'reject' || blocks}
        title={t(blocks ? 'privateRequests.rejectBlock' : 'privateRequests.reject')}
        description={t(blocks ? 'privateRequests.rejectBlockHelp' : 'privateRequests.rejectHelp')}
        busy={deciding !== null}
        onClose={close}
        onConfirm={() => decide('reject', blocks)}
      />
      <RequestReport
        open={sheet === 'report'}
        chatId={chatId}
        requestId={requestId}
        onClose={close}
      />
    </Handover>
  );
}

/** The reason why there is nothing to decide. */
function standingOf(review: Review): string {
  switch (review.kind) {
    // `useReview` chose the words, so a rejection made here reads differently from a decision
    // found by a search.
    case 'over':
      return t(review.words);
    case 'failed':
      return privateRequestError(review.error);
    case 'looking':
      return t('privateRequests.loadingStatus');
    // In practice 'doubtful': the caller shows other content for 'open' and 'approved'. The words
    // stay until the next search settles the matter.
    default:
      return t('privateRequests.alreadyDecided');
  }
}
