/*
 * Asks for confirmation before a support chat is closed or reopened, then carries the change out.
 * Confirming runs `changeSupport`, which sends the request, merges the answer into the stored chat
 * and starts a sync. `onClose` is passed along as the step for when that is done.
 */
import { t, type TextKey } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { patchChat, sync, useStore } from '@/lib/store';
import { stampChange } from '@/lib/store/live/live-stamps';
import { RequestConfirmation } from '../../common/RequestConfirmation';
import { useChange } from '../../kit';
import type { SupportChange } from './support-rules';

const TEXTS: Record<SupportChange, readonly [title: TextKey, help: TextKey]> = {
  close: ['private.supportClose', 'private.supportCloseHelp'],
  reopen: ['private.supportReopen', 'private.supportReopenHelp'],
};

/** Stores the answer even if the screen has closed meanwhile. */
async function changeSupport(chatId: string, change: SupportChange): Promise<void> {
  const answer = await carryOut(`POST /support/:id/${change}`, { id: chatId });
  // Read after the wait, so the answer is merged into the current record and not into one from
  // before the request. If the chat has left the store, there is nothing to update.
  const support = useStore.getState().chats[chatId]?.support;
  if (!support) return;
  stampChange(chatId, 'support');
  patchChat(chatId, { support: { ...support, ...answer }, can_post: answer.status === 'open' });
  void sync(true);
}

interface SupportSheetProps {
  chatId: string;
  /** The change to confirm; null while there is none. */
  change: SupportChange | null;
  onClose: () => void;
}

export function SupportSheet({ chatId, change, onClose }: SupportSheetProps) {
  const [isBusy, run] = useChange();
  // The closed sheet still needs texts, so without a change it takes those for closing.
  const [title, help] = TEXTS[change ?? 'close'];
  const commit = () => {
    if (change) void run(() => changeSupport(chatId, change), { done: onClose });
  };
  return (
    <RequestConfirmation
      open={change !== null}
      title={t(title)}
      description={t(help)}
      kind={change === 'close' ? 'danger' : 'primary'}
      busy={isBusy}
      onClose={onClose}
      onConfirm={commit}
    />
  );
}
