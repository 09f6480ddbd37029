import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import type { UserRecord, UsersAnswer } from '@/lib/records';
import {
  Avatar,
  Button,
  Row,
  Section,
  ScreenAwaited,
  toast,
  Txt,
  useChanges,
  useLoad,
} from '../../kit';
import { LRM } from '../../theme';

/** Those who may not come back, for whoever may let them in again. */
export function BannedMembers({ chatId }: { chatId: string }) {
  const { loaded, reload } = useLoad(
    chatId,
    async () => (await ask<UsersAnswer>('GET', path`/chats/${chatId}/banned`)).users,
  );
  const [changing, change] = useChanges();
  const unban = ({ id }: UserRecord) =>
    change(id, () => ask('POST', path`/chats/${chatId}/members/${id}/unban`), {
      done: () => {
        toast(t('chat.permissions.banLiftedThisMemberCanJoinAgainId'));
        reload();
      },
    });
  const users = loaded.kind === 'ready' ? loaded.value : null;
  return (
    <Section title={t('chat.permissions.bannedMembersId', { length: users?.length ?? '…' })}>
      {users === null ? (
        <ScreenAwaited loaded={loaded} retry={reload} />
      ) : users.length === 0 ? (
        <Row title={t('chat.permissions.noBannedMembersId')} />
      ) : (
        users.map((user) => (
          <Banned
            key={user.id}
            user={user}
            isBusy={changing.has(user.id)}
            onUnban={() => void unban(user)}
          />
        ))
      )}
    </Section>
  );
}

interface BannedProps {
  user: UserRecord;
  isBusy: boolean;
  onUnban: () => void;
}

const Banned = ({ user, isBusy, onUnban }: BannedProps) => (
  <View style={styles.row}>
    <Avatar uri={user.avatar} name={user.name} seed={user.id} size={40} />
    <View style={styles.names}>
      <Txt w="bold" numberOfLines={1}>
        {localizeDisplayName(user.name)}
      </Txt>
      <Txt size={13} dim={3} numberOfLines={1}>
        {`${LRM}@${user.username}`}
      </Txt>
    </View>
    <Button
      small
      kind="secondary"
      title={t('chat.permissions.unbanId')}
      loading={isBusy}
      onPress={onUnban}
    />
  </View>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  names: { flex: 1, minWidth: 0 },
});
