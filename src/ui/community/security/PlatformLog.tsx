/*
 * Shows security events together with the locks on link codes, and lets staff lift a lock. Both
 * lists are loaded as one value. An unlock goes through `askAndChange` with a key, which is
 * compared with `running` to show the button at work, while `isBusy` disables all the buttons.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { isSettledAlready } from '@/lib/error-texts';
import type { LinkCodeLockRecord, SecurityEventRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { ConsolePage } from '../../common/ConsolePage';
import { Button, Section, ScreenAwaited, TextColumn, Txt } from '../../kit';
import { moment, studentName } from './devices';
import { EventList } from './EventList';
import { useSupervision } from './use-supervision';

interface PlatformSecurity {
  events: SecurityEventRecord[];
  locks: LinkCodeLockRecord[];
}

/** Some servers don't have such locks. */
const loadLocks = () =>
  ask('GET /admin/device-link-locks').catch((error: unknown) => {
    // Only a 404 becomes an empty list, so the events can still be shown. Another failure is
    // thrown on and makes the whole load fail.
    if (error instanceof ApiError && error.status === 404) return { locks: [] };
    throw error;
  });

async function loadPlatform(): Promise<PlatformSecurity> {
  // The two requests run at the same time. If either fails, so does the load, and the page isn't
  // shown with half of its data.
  const [{ events }, { locks }] = await Promise.all([ask('GET /admin/devices'), loadLocks()]);
  return { events, locks };
}

/**
 * Both routes take just a `uid`, so `unlock` can call either in the same way.
 */
type Unlocking =
  | 'POST /admin/users/:uid/device-link-unlock'
  | 'POST /admin/users/:uid/device-unlock';

const unlock = async (call: Unlocking, uid: string) => {
  try {
    await carryOut(call, { uid });
  } catch (error) {
    // A lock that is already gone is the result the user wanted, so this counts as success and the
    // toast explains it.
    if (!isSettledAlready(error)) throw error;
    toast(t('security.alreadyUnlocked'));
  }
};

/** The security log of all communities, for the platform's staff. */
export const PlatformLog = () => (
  <ConsolePage title={t('security.platformLog')}>
    <Log />
  </ConsolePage>
);

function Log() {
  // The log isn't tied to one chat, so the last function accepts every id, where
  // `CommunitySecurity` accepts only its own.
  const { loaded, retry, isBusy, running, askAndChange } = useSupervision(
    '',
    loadPlatform,
    () => true,
  );

  const unlockButton = (title: string, name: string, call: Unlocking, uid: string) => {
    // One user can have both kinds of lock, so the key needs the route as well. For user 7, the
    // keys end in 'device-link-unlock 7' and 'device-unlock 7', and only the pressed kind shows as
    // loading. Several events of one user share a key, since their buttons make the same call.
    const id = `${call} ${uid}`;
    return (
      <Button
        small
        kind="secondary"
        title={title}
        about={name}
        loading={running === id}
        disabled={isBusy}
        onPress={() => askAndChange({ id, title, about: name, work: () => unlock(call, uid) })}
      />
    );
  };

  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={retry} />;
  // `running` is passed as state so that the rows follow when a button starts or stops loading.
  // Events without `locked_until` get no button.
  return (
    <EventList
      events={loaded.value.events}
      state={running}
      header={
        loaded.value.locks.length > 0 ? (
          <TextColumn>
            <Section title={t('deviceLink.codeFlag')}>
              {loaded.value.locks.map((lock) => (
                <View key={lock.user_id} style={styles.lock}>
                  <View style={styles.texts}>
                    <Txt size={16}>{studentName(lock)}</Txt>
                    {Boolean(lock.next_at) && (
                      <Txt size={13} dim={3}>
                        {t('deviceLink.codeWait', { date: moment(lock.next_at) })}
                      </Txt>
                    )}
                  </View>
                  {unlockButton(
                    t('deviceLink.codeUnlock'),
                    studentName(lock),
                    'POST /admin/users/:uid/device-link-unlock',
                    lock.user_id,
                  )}
                </View>
              ))}
            </Section>
          </TextColumn>
        ) : null
      }
      actionFor={({ locked_until, user }) =>
        Boolean(locked_until) && (
          <View style={styles.action}>
            {unlockButton(
              t('security.liftCooldown'),
              studentName(user),
              'POST /admin/users/:uid/device-unlock',
              user.id,
            )}
          </View>
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  action: { marginTop: 8 },
  /** The button wraps below the texts if they need the space. */
  lock: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 140 },
});
