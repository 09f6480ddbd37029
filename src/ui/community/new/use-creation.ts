import { useRef, useState } from 'react';
import { t } from '@/i18n';
import { saveChatAvatar } from '@/lib/avatar';
import { carryOut } from '@/lib/carry-out';
import { enterJoinedChat } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import type { Calls } from '@/lib/records';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { useVisit } from '../../kit';
import { type CommunityForm, inputOf } from './community-form';

const createCommunity = async (body: Calls['POST /communities']['body']): Promise<string> =>
  (await carryOut('POST /communities', { body })).chat.id;

/**
 * Makes the community and opens it. The same form is always sent under the same id, so that trying again after a lost
 * answer makes no second one; that is done at once, before anybody changes the form.
 */
export function useCreation(form: CommunityForm) {
  const visit = useVisit();
  const [isCreating, setIsCreating] = useState(false);
  /** Known at once: a second tap may come before the button shows that it is busy. */
  const isRunning = useRef(false);
  const [ids, setIds] = useState<Readonly<Record<string, string>>>({});
  const input = inputOf(form);
  const content = JSON.stringify(input);

  const create = async () => {
    const stays = visit();
    if (!stays || isRunning.current) return;
    isRunning.current = true;
    setIsCreating(true);
    const id = ids[content] ?? randomUUID();
    setIds((known) => ({ ...known, [content]: id }));
    try {
      const chatId = await createCommunity({ ...input, id });
      if (form.photo !== null) {
        await saveChatAvatar(chatId, form.photo).catch(() => {
          if (stays()) toast(t('community.theCommunityWasCreatedButThePhotoNew'), 'err');
        });
      }
      await enterJoinedChat(chatId, stays);
    } catch (error) {
      if (stays()) toast(errText(error), 'err');
    } finally {
      isRunning.current = false;
      setIsCreating(false);
    }
  };
  return { isCreating, wasSent: content in ids, create };
}
