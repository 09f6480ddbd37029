/** Actions on a whole chat, each after a confirmation. */

import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { carryOut } from '@/lib/carry-out';
import { tellFailedCheck } from '@/lib/checking';
import { errText } from '@/lib/error-texts';
import { goToChats, router } from '@/lib/navigation';
import type { ChatRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import { clearHistory, forgetChat, sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { askFirst, type Visit } from '../kit';

/** Empties the chat for the user alone. */
export async function askToClear({ id, kind }: ChatRecord, onCleared?: () => void): Promise<void> {
  const what = t(
    kind === 'saved'
      ? 'chat.allYourSavedMessagesWillBeDeletedId'
      : 'chat.theMessagesWillBeDeletedForYouId',
  );
  await askFirst(t('chat.clearHistoryId'), what, {
    text: t('chat.clearId'),
    style: 'destructive',
    onPress: async () => {
      await clearHistory(id);
      onCleared?.();
      toast(t('chat.historyClearedForYouId'));
    },
  });
}

/** Returns to the chat list and removes this chat at once, without waiting for the next sync. */
export function leaveBehind(chatId: string, isHere: Visit): void {
  goToChats(isHere);
  forgetChat(chatId);
  void sync(true);
}

/** Leaves the chat and closes its screen. `onAgreed` is called before the request. */
export async function askToLeave(
  { id, title }: ChatRecord,
  isHere: Visit,
  question = t('chat.leaveId'),
  message = t('chat.doYouWantToLeaveId', { title }),
  onAgreed?: () => void,
): Promise<void> {
  const hasAgreed = await askFirst(question, message, {
    text: t('chat.leave'),
    style: 'destructive',
  });
  if (!hasAgreed || !isHere()) return;
  onAgreed?.();
  try {
    await carryOut('POST /chats/:id/leave', { id });
  } catch (error) {
    if (isHere()) toast(errText(error), 'err');
    else tellFailedCheck(error);
    return;
  }
  leaveBehind(id, isHere);
}

/** Opens the chat's voice room, after starting it if there is none. */
export async function confirmVoiceRoom(
  { id }: ChatRecord,
  isStart: boolean,
  isHere: Visit,
): Promise<void> {
  const question = t(isStart ? 'dialog.startVoice' : 'dialog.joinVoice');
  const hasAgreed = await askFirst(question, t('dialog.micOff'), {
    text: t(isStart ? 'dialog.start' : 'explore.joinExplore'),
  });
  if (!hasAgreed || !isHere()) return;
  try {
    if (isStart) await carryOut('POST /chats/:id/room/start', { id });
    router.run((bound) => bound.push(screenOf('room', id)), isHere);
  } catch (error) {
    if (!isHere()) return;
    const isForOwners =
      error instanceof ApiError && error.status === 403 && error.code === 'owner_only';
    toast(isForOwners ? t('chat.roomStartOwnerOnly') : errText(error), 'err');
  }
}
