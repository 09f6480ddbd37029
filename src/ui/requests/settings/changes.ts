/*
 * Sends the changes of a group's private messaging and brings the local data in line. Each
 * function waits for the server first and touches the store only after a success, so a failure
 * reaches the caller with the store unchanged. A sync follows for whatever the answer doesn't
 * contain.
 */
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { becoming } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { invalidatePrivateRequests } from '@/lib/private-requests';
import type { Calls, PrivateSettingsRecord } from '@/lib/records';
import { forgetChat, patchChat, sync, syncIfSoon, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';

export const loadSettings = (groupId: string) =>
  ask('GET /chats/:id/private-settings', { id: groupId });

/**
 * Required, because the mapped type below would otherwise allow a change with its field left out.
 */
type Settings = Required<Calls['PUT /chats/:id/private-settings']['body']>;

/** A change of one field. The server answers with the whole record. */
export type SettingChange = {
  /**
   * Makes one type per field and joins them, such as `{ private_chat }` or `{ private_to }`.
   */
  [Name in keyof Settings]: Pick<Settings, Name>;
}[keyof Settings];

export async function changeSetting(
  groupId: string,
  change: SettingChange,
): Promise<PrivateSettingsRecord> {
  const answer = await carryOut('PUT /chats/:id/private-settings', { id: groupId, body: change });
  patchChat(groupId, answer);
  invalidatePrivateRequests(groupId);
  // Not awaited: the answer is enough for the caller, and the sync goes on in the background.
  void sync(true);
  return answer;
}

export async function createChannel(groupId: string): Promise<void> {
  const answer = await carryOut('POST /chats/:id/updates-channel', { id: groupId });
  patchChat(groupId, { updates_channel_id: answer.updates_channel_id });
  await syncIfSoon(); // brings the channel into the chat list
  toast(t('privateSettings.channelCreated'));
}

/** `onArchived`: the group can't have another channel from now on. */
export async function archiveChannel(groupId: string, onArchived: () => void): Promise<void> {
  // Gives true once the group has no channel and null while it still has one.
  const isArchived = async () =>
    (await ask('GET /chats/:id', { id: groupId })).chat.updates_channel_id ? null : true;
  await once(
    'DELETE /chats/:id/updates-channel',
    { id: groupId },
    becoming(`updates channel of ${groupId}`, isArchived),
  );
  // Has to be read before the patch below sets it to null, or the channel's chat couldn't be
  // forgotten.
  const channelId = useStore.getState().chats[groupId]?.updates_channel_id;
  if (channelId) forgetChat(channelId);
  patchChat(groupId, { updates_channel_id: null });
  // Comes before the sync, so the screen doesn't offer a new channel while that runs.
  onArchived();
  await syncIfSoon();
  toast(t('privateSettings.channelArchived'));
}
