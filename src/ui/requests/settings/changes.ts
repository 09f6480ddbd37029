import { t } from '@/i18n';
import { path } from '@/lib/api';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { invalidatePrivateRequests } from '@/lib/private-requests';
import type { PrivateSettingsRecord, UpdatesChannelAnswer } from '@/lib/records';
import { forgetChat, patchChat, sync, syncIfSoon, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';

export const loadSettings = (groupId: string) =>
  ask<PrivateSettingsRecord>('GET', path`/chats/${groupId}/private-settings`);

/** One field; what becomes of it is told by the whole record. */
export type SettingChange = {
  [Name in keyof PrivateSettingsRecord]: Pick<PrivateSettingsRecord, Name>;
}[keyof PrivateSettingsRecord];

export async function changeSetting(
  groupId: string,
  change: SettingChange,
): Promise<PrivateSettingsRecord> {
  const answer = await ask<PrivateSettingsRecord | null>(
    'PUT',
    path`/chats/${groupId}/private-settings`,
    change,
  );
  if (!answer?.private_to) throw badAnswer();
  patchChat(groupId, answer);
  invalidatePrivateRequests(groupId);
  void sync(true);
  return answer;
}

export async function createChannel(groupId: string): Promise<void> {
  const answer = await ask<Partial<UpdatesChannelAnswer> | null>(
    'POST',
    path`/chats/${groupId}/updates-channel`,
  );
  if (!answer?.updates_channel_id) throw badAnswer();
  patchChat(groupId, { updates_channel_id: answer.updates_channel_id });
  await syncIfSoon(); // brings the channel into the chat list
  toast(t('privateSettings.channelCreated'));
}

/** `onArchived`: from now on the group can't have another one. */
export async function archiveChannel(groupId: string, onArchived: () => void): Promise<void> {
  await ask('DELETE', path`/chats/${groupId}/updates-channel`);
  const channelId = useStore.getState().chats[groupId]?.updates_channel_id;
  if (channelId) forgetChat(channelId);
  patchChat(groupId, { updates_channel_id: null });
  onArchived();
  await syncIfSoon();
  toast(t('privateSettings.channelArchived'));
}
