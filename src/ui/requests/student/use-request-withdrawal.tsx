/*
 * Offers the withdrawal as a menu entry, asks for confirmation in a sheet and then has the store
 * cancel. The caller must render `sheet` as well as `actions`, since the entry only opens the
 * sheet.
 */
import { type ReactElement, useState } from 'react';
import { t } from '@/i18n';
import { useOwnPrivateRequestsStore } from '@/lib/private-requests';
import { toast } from '@/lib/toast';
import { RequestConfirmation } from '../../common/RequestConfirmation';
import { type MenuItem, useChange } from '../../kit';
import { tellFailure } from '../tell-failure';

interface Withdrawal {
  /** The menu entry; empty if there is nothing to withdraw. */
  actions: MenuItem[];
  isWithdrawing: boolean;
  /** Asks for confirmation. */
  sheet: ReactElement;
}

/** Withdraws a request, or the unsent texts for a new one (`requestId` is null). */
export function useRequestWithdrawal(
  chatId: string,
  requestId: string | null,
  isPossible: boolean,
): Withdrawal {
  const [isAsking, setAsking] = useState(false);
  const [isWithdrawing, change] = useChange();
  // Closes the sheet if the request is decided while the question is open. A running withdrawal is
  // exempt, so its own result closes the sheet.
  if (isAsking && !isPossible && !isWithdrawing) setAsking(false);

  // After a failure the sheet stays open while withdrawing is still possible, so the member can
  // confirm again.
  const withdraw = () =>
    change(() => useOwnPrivateRequestsStore.getState().cancel(chatId, requestId), {
      done: () => {
        setAsking(false);
        toast(t('privateRequests.cancelled'));
      },
      failed: tellFailure,
    });

  const title = t('privateRequests.withdraw');
  return {
    actions: isPossible
      ? [{ icon: 'close', title, danger: true, onPress: () => setAsking(true) }]
      : [],
    isWithdrawing,
    sheet: (
      <RequestConfirmation
        open={isAsking}
        title={title}
        description={t('privateRequests.withdrawHelp')}
        busy={isWithdrawing}
        onClose={() => setAsking(false)}
        onConfirm={() => void withdraw()}
      />
    ),
  };
}
