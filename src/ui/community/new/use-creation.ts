import { useRef, useState } from 'react';
import { t } from '@/i18n';
import { ApiError, isRefusal } from '@/lib/api-error';
import { saveChatAvatar } from '@/lib/avatar';
import { carryOut } from '@/lib/carry-out';
import { tellFailedCheck } from '@/lib/checking';
import { sameText } from '@/lib/deeds';
import { errText } from '@/lib/error-texts';
import { replaceWithChat } from '@/lib/navigation';
import type { ChatRecord } from '@/lib/records';
import { hasSyncFailed, sync, syncIfSoon, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { untilUncovered, useVisit } from '../../kit';
import { saveProfile } from '../info/save-profile';
import { type CommunityForm, inputOf } from './community-form';

type Input = ReturnType<typeof inputOf>;

/** A failed request. The server may have created the community all the same. */
interface Attempt {
  id: string;
  input: Input;
  /** The ids of the chats that existed before. */
  known: ReadonlySet<string>;
}

const chatsNow = () => Object.values(useStore.getState().chats);

const isOf = (chat: ChatRecord, { input, known }: Attempt) =>
  !known.has(chat.id) &&
  chat.role === 'owner' &&
  chat.format === input.format &&
  (chat.handle ?? undefined) === input.handle &&
  sameText(chat.title, input.title);

/**
 * Before a corrected form is sent, updates the community that an earlier try has created. Returns
 * its id, or null if there is none.
 */
async function correctMade(attempts: readonly Attempt[], input: Input): Promise<string | null> {
  if (attempts.length === 0) return null;
  await sync(true);
  if (hasSyncFailed()) throw new ApiError(0, 'offline');
  for (const attempt of attempts) {
    const made = chatsNow().find((chat) => isOf(chat, attempt));
    if (!made) continue;
    const { title, about, visibility, ...rest } = input;
    await saveProfile(made.id, { title, about });
    const canBeFound = !!made.handle || visibility === 'private'; // a link can't be added later
    if (canBeFound && visibility !== made.visibility) await saveProfile(made.id, { visibility });
    const isWhole = Object.entries(rest).every(
      ([name, value]) => attempt.input[name as keyof Input] === value,
    );
    if (!isWhole) toast(t('api.done_before')); // the rest, such as the link, can't change
    return made.id;
  }
  return null;
}

/**
 * Creates the community and opens it. The same form is always sent with the same id, so that a
 * retry creates no second one. After corrections, the community that the first try has created is
 * updated.
 */
export function useCreation(form: CommunityForm) {
  const visit = useVisit();
  const [isCreating, setIsCreating] = useState(false);
  /** Set at once, since a second tap may come before the button is disabled. */
  const isRunning = useRef(false);
  const [attempts, setAttempts] = useState<readonly Attempt[]>([]);
  const input = inputOf(form);

  const make = async (): Promise<string> => {
    const content = JSON.stringify(input);
    const same = attempts.find((one) => JSON.stringify(one.input) === content);
    const made = await correctMade(
      attempts.filter((one) => one !== same),
      input,
    );
    if (made !== null) return made;
    const known = new Set(chatsNow().map(({ id }) => id));
    const attempt = same ?? { id: randomUUID(), input, known };
    if (!same) setAttempts((all) => [...all, attempt]);
    try {
      const body = { ...input, id: attempt.id };
      return (await carryOut('POST /communities', { body })).chat.id;
    } catch (error) {
      if (isRefusal(error)) setAttempts((all) => all.filter((one) => one !== attempt));
      throw error;
    }
  };

  const create = async () => {
    const stays = visit();
    if (!stays || isRunning.current) return;
    isRunning.current = true;
    setIsCreating(true);
    try {
      const chatId = await make();
      const hasItsPhoto =
        form.photo === null ||
        (await saveChatAvatar(chatId, form.photo).then(
          () => true,
          () => false,
        ));
      await syncIfSoon();
      await untilUncovered(stays);
      // Shown after the wait, to be visible in the new chat.
      if (!hasItsPhoto && stays()) {
        toast(t('community.theCommunityWasCreatedButThePhotoNew'), 'err');
      }
      replaceWithChat(chatId, stays);
    } catch (error) {
      await untilUncovered(stays);
      if (stays()) toast(errText(error), 'err');
      else tellFailedCheck(error);
    } finally {
      isRunning.current = false;
      setIsCreating(false);
    }
  };
  /** An earlier try may have created the community that has the link. */
  const wasSent = !!input.handle && attempts.some((one) => one.input.handle === input.handle);
  return { isCreating, wasSent, create };
}
