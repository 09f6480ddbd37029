import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import { ask } from '@/lib/ask';
import { setBlocked } from '@/lib/blocks';
import { untilAnswered } from '@/lib/doubt';
import type { UserRecord } from '@/lib/records';
import {
  Button,
  Empty,
  FocusArea,
  Header,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  useChanges,
  useLoad,
} from '../../kit';
import { ActionRow } from './ActionRow';

async function loadBlocked(): Promise<UserRecord[]> {
  const answer = await ask('GET /blocks');
  return answer.users;
}

/** The people whose messages the user doesn't want to see anywhere. */
export function BlockedUsers() {
  const { loaded, reload } = useLoad('blocked', loadBlocked);
  const [changing, change] = useChanges();
  const unblock = (id: string) =>
    void change(id, () => untilAnswered(() => setBlocked(id, false)), { done: reload });
  return (
    <Screen>
      <Header title={t('settings.blockedUsersBlocked')} />
      <SafeScrollView>
        <FocusArea isList>
          {loaded.kind !== 'ready' ? (
            <ScreenAwaited loaded={loaded} retry={reload} />
          ) : loaded.value.length === 0 ? (
            <Empty icon="block" title={t('settings.noBlockedUsersBlocked')} />
          ) : (
            <Section>
              {loaded.value.map(({ id, name: given, username }) => {
                const name = localizeDisplayName(given);
                return (
                  <ActionRow key={id} title={name} sub={isolateLtr(`@${username}`)}>
                    <Button
                      small
                      kind="secondary"
                      title={t('settings.unblockBlocked')}
                      about={name}
                      loading={changing.has(id)}
                      onPress={() => unblock(id)}
                    />
                  </ActionRow>
                );
              })}
            </Section>
          )}
        </FocusArea>
      </SafeScrollView>
    </Screen>
  );
}
