import { t } from '@/i18n';
import { path } from '@/lib/api';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { Done, LinkCodeLockRecord, SecurityEventRecord } from '@/lib/records';
import { Header, Row, Screen, Section, ScreenAwaited } from '../../kit';
import { ActionButton } from './ActionButton';
import { moment, studentName } from './devices';
import { EventList } from './EventList';
import { useSupervision } from './use-supervision';

interface PlatformSecurity {
  events: SecurityEventRecord[];
  locks: LinkCodeLockRecord[];
}

/** Not every server keeps such locks. */
const loadLocks = () =>
  ask<{ locks: LinkCodeLockRecord[] }>('GET', '/admin/device-link-locks').catch(
    (error: unknown) => {
      if (error instanceof ApiError && error.status === 404) return { locks: [] };
      throw error;
    },
  );

async function loadPlatform(): Promise<PlatformSecurity> {
  const [{ events }, { locks }] = await Promise.all([
    ask<{ events: SecurityEventRecord[] }>('GET', '/admin/devices'),
    loadLocks(),
  ]);
  return { events, locks };
}

/** The security log of all communities, for the platform's staff. */
export function PlatformLog() {
  const { loaded, retry, isBusy, askAndChange } = useSupervision('', loadPlatform, () => true);

  const unlockButton = (title: string, name: string, call: string) => (
    <ActionButton
      title={title}
      about={name}
      isDisabled={isBusy}
      onPress={() => void askAndChange({ title, about: name, work: () => ask<Done>('POST', call) })}
    />
  );

  return (
    <Screen>
      <Header title={t('security.platformLog')} />
      {loaded.kind === 'ready' ? (
        <EventList
          events={loaded.value.events}
          state={isBusy}
          header={
            loaded.value.locks.length > 0 ? (
              <Section title={t('deviceLink.codeFlag')}>
                {loaded.value.locks.map((lock) => (
                  <Row
                    key={lock.user_id}
                    title={studentName(lock)}
                    sub={t('deviceLink.codeWait', { date: moment(lock.next_at) })}
                    right={unlockButton(
                      t('deviceLink.codeUnlock'),
                      studentName(lock),
                      path`/admin/users/${lock.user_id}/device-link-unlock`,
                    )}
                  />
                ))}
              </Section>
            ) : null
          }
          actionFor={({ locked_until, user }) =>
            Boolean(locked_until) &&
            unlockButton(
              t('security.liftCooldown'),
              studentName(user),
              path`/admin/users/${user.id}/device-unlock`,
            )
          }
        />
      ) : (
        <ScreenAwaited loaded={loaded} retry={retry} />
      )}
    </Screen>
  );
}
