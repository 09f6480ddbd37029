/*
 * Lists blocked users and lets the user unblock them one by one. `useLoad` fetches the list, and
 * its state decides between the waiting or error view, the empty note and the rows. Unblocking
 * never edits the list in place: when the change is done, the list is loaded again, and the row
 * goes because the new answer lacks it.
 */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { handleLabel } from '@/i18n/text';
import { ask } from '@/lib/ask';
import { setBlocked } from '@/lib/blocks';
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

const loadBlocked = async () => (await ask('GET /blocks')).users;

/** The people whose messages the user doesn't see. */
export function BlockedUsers() {
  // `reload` serves both as the retry after a failed load and as the refresh after an unblock.
  const { loaded, reload } = useLoad('blocked', loadBlocked);
  // Changes are tracked by user id, so a row shows its own progress while the others stay usable.
  const [changing, change] = useChanges();
  const unblock = (id: string) => void change(id, () => setBlocked(id, false), { done: reload });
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
                // The first value that isn't null or undefined wins. A user without a name but
                // with the username "sam" is shown as "sam", and the id is the last resort, so a
                // row has something to show.
                const name = localizeDisplayName(given ?? username ?? id);
                return (
                  <ActionRow key={id} title={name} sub={handleLabel(username)}>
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
