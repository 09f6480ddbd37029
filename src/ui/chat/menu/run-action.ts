/** What the rows of a message's menu do. */

import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { dropPackCache } from '@/lib/emoji';
import { errText, isOutdated } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import { isPrivateMessage } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { plainScreen } from '@/lib/screens';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { savedText, saveToPhone, shareOut } from '@/lib/share';
import {
  closePoll,
  deleteMessage,
  discardPending,
  pinMessage,
  setHidden,
  signalStatus,
  useStore,
  votePoll,
} from '@/lib/store';
import type { SignalUpdate } from '@/lib/store/message-actions';
import { toast } from '@/lib/toast';
import { copyText } from '@/platform/clipboard';
import { openScreen } from '../../common/open-screen';
import { askFirst } from '../../kit';
import { customEmojiIds, type MessageAction } from './menu-rows';

export interface ActionContext {
  chatId: string;
  /** Whether the chat is the user's saved messages. */
  plain: boolean;
  protectedContent: boolean;
  onReply: (message: MessageRecord) => void;
  onEdit: (message: MessageRecord) => void;
  onForward: (message: MessageRecord) => void;
}

/**
 * Awaiting `run` here matters: returned without `await`, a rejected promise would slip past this
 * catch. Failures end as an error toast, so a menu row can call this and ignore the promise.
 */
export async function runMessageAction(
  action: MessageAction,
  m: MessageRecord,
  context: ActionContext,
): Promise<void> {
  try {
    await run(action, m, context);
  } catch (error) {
    toast(errText(error), 'err');
  }
}

/**
 * Each case returns or awaits its work, so that a failure travels up to `runMessageAction`. Cases
 * with a success toast await the request first, and a failed request therefore skips that toast.
 */
async function run(action: MessageAction, m: MessageRecord, context: ActionContext) {
  const { chatId } = context;
  switch (action) {
    case 'reply':
      return context.onReply(m);
    case 'edit':
      return context.onEdit(m);
    case 'forward':
      return context.onForward(m);
    case 'copy':
      await copyText(m.text);
      return toast(t('chat.copiedId'));
    case 'pin': {
      // Reads the pins at the moment of the press, not those the menu was drawn with. The flag is
      // the opposite of the present state: with pins [7, 12], message 12 passes false and message
      // 9 passes true.
      const pins = useStore.getState().pins[chatId] ?? [];
      return pinMessage(chatId, m, !pins.includes(m.seq ?? 0));
    }
    case 'save':
      // This toast comes before the await because saving can take a while. The second one appears
      // only if saving succeeded.
      toast(t('chat.savingId'));
      await saveToPhone(m);
      return toast(savedText(m.kind === 'video'));
    case 'share':
      return shareOut(m);
    case 'poll-retract':
      // Taking a vote back is voting with an empty list of options.
      return votePoll(chatId, m, []);
    case 'poll-close':
      return closePoll(chatId, m);
    case 'hide':
      await setHidden(chatId, m, true);
      return toast(t('chat.messageHiddenFromMembersId'));
    case 'reveal':
      await setHidden(chatId, m, false);
      return toast(t('chat.messageIsNowVisibleToEveryoneId'));
    case 'archive':
      return switchArchived(chatId, m);
    case 'emoji-save':
      return collectEmoji(m);
    case 'profile':
      return openProfile(m, context);
    case 'report':
      return router.push(
        plainScreen('report', { kind: 'message', target: String(m.seq), chat: chatId }),
      );
    case 'delete':
      // Without a `seq` the message is still a pending one, so it is dropped at once. With a `seq`
      // the user has to confirm first.
      return m.seq === null ? discardPending(chatId, m) : askToDelete(m, context);
    default:
      // What remains are the signal actions, and the status is whatever follows the prefix:
      // 'sig:abc' gives 'abc'. The cast isn't checked at run time, so a new action without its own
      // case would end up here and lose its first four characters.
      return updateSignal(chatId, m, action.slice('sig:'.length) as SignalUpdate);
  }
}

/**
 * An outdated error is exchanged for one with the code 'signal_changed', and `runMessageAction`
 * takes the toast's text from that. Other errors pass through unchanged. The success toast stands
 * after the try block, so a throw skips it.
 */
async function updateSignal(chatId: string, m: MessageRecord, status: SignalUpdate): Promise<void> {
  try {
    await signalStatus(chatId, m, status);
  } catch (error) {
    // Another team member has already closed the signal or marked this target.
    throw isOutdated(error) ? new ApiError(409, 'signal_changed') : error;
  }
  toast(t('chat.signalUpdatedId'));
}

function openProfile(
  m: MessageRecord,
  { chatId, protectedContent }: Pick<ActionContext, 'chatId' | 'protectedContent'>,
): void {
  // Returns without a message to the user. Protected content, a private message or a sender
  // without an open profile is each enough to stop it.
  if (protectedContent || isPrivateMessage(m) || !canOpenUserProfile(m.sender)) return;
  openScreen('user', m.sender.id, { chatId });
}

async function askToDelete(m: MessageRecord, { chatId, plain }: ActionContext): Promise<void> {
  await askFirst(
    t('admin.chat.deleteMessageId'),
    plain ? undefined : t('chat.thisWillPermanentlyDeleteTheMessageForId'),
    {
      text: t('admin.chat.deleteId'),
      style: 'destructive',
      // Runs when the user confirms; until then nothing has been deleted.
      onPress: () => deleteMessage(chatId, m),
    },
  );
}

/** Archived files are kept when the chat deletes old files. */
async function switchArchived(chatId: string, { seq }: MessageRecord): Promise<void> {
  const message = { id: chatId, seq: seq ?? '' };
  // The archive state is asked for at each press, since the message passed in isn't used as a
  // source for it. If there is no file, an error toast ends the action before anything is changed.
  const { file } = await ask('GET /chats/:id/messages/:seq/file', message);
  if (!file) return toast(t('chat.fileNotFoundId'), 'err');
  // Kept from before the request, because both the request and the toast depend on it: true sends
  // `archived: false` and then reports that the file was unarchived.
  const wasArchived = file.archived;
  const body = { archived: !wasArchived };
  await carryOut('POST /chats/:id/messages/:seq/archive', { ...message, body });
  toast(wasArchived ? t('chat.files.unarchivedId') : t('chat.fileArchivedItWillStayInTheId'));
}

async function collectEmoji(m: MessageRecord): Promise<void> {
  const ids = customEmojiIds(m);
  // In sequence: the first failure ends it.
  for (const id of ids) await carryOut('POST /emoji/:id/save', { id });
  dropPackCache();
  toast(ids.length > 1 ? t('chat.addedToYourCollectionId') : t('chat.addedToYourCollection'));
}
