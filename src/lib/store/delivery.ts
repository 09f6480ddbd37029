import { errText } from '../error-texts';
import { api, ApiError, getToken, path } from '../api';
import { outboxAdd, outboxAll, outboxGet, outboxRemove } from '../db';
import { deleteCopies } from '../outgoing-copies';
import { hasPrivateVisibility, isPrivateMessage, isProtectedChat } from '../private-messages';
import type { MessageRecord, OutboxEntryRecord } from '../records';
import { toast } from '../toast';
import { messageIn } from './answers';
import { forgetDeniedChat, patchChat } from './chats';
import { holdUpLine, keepGoing, leaveLine, type Place, takePlace, turnAt } from './delivery-line';
import { showUnsent, shownMessage } from './local-message';
import {
  forgetPreparation,
  isAsPicked,
  leavesNoFiles,
  preparedPicture,
  releaseOutgoing,
  removeCacheFiles,
  withKeptFiles,
} from './outgoing-files';
import { uploadMedia } from './outgoing-upload';
import { sessionMap } from './session-memory';
import { acceptOutgoing, settleOutgoing } from './settle';
import { state } from './state';
import { logStorageFailure } from './storage-failure';

/** The way of one message from the device to the server. */
interface Delivery {
  readonly chatId: string;
  readonly place: Place;
  /** The message as the outbox holds it, or is about to. */
  entry: OutboxEntryRecord;
  /** The user has let go of the message, or may no longer send it. */
  dropped: boolean;
  isWanted: () => boolean;
}
