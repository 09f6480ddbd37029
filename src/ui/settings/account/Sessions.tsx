/*
 * Lists the devices signed in to the account and lets the user end their sessions. The current
 * device has a label in place of a button, so it can't be signed out from here. Ending a session
 * runs under its id, and the list is then loaded again, so a row disappears when the server no
 * longer reports it.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { listTime } from '@/i18n/format';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import type { SessionRecord } from '@/lib/records';
import {
  Button,
  FocusArea,
  Header,
  Hint,
  Pill,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  useChanges,
  useLoad,
} from '../../kit';
import { ActionRow } from './ActionRow';

async function loadSessions(): Promise<SessionRecord[]> {
  const answer = await ask('GET /sessions');
  return answer.sessions;
}

/** The devices on which the account is signed in. */
export function Sessions() {
  const { loaded, reload } = useLoad('sessions', loadSessions);
  // Holds the ids of the sessions being ended, so several can be ended side by side, each with its
  // own progress.
  const [changing, change] = useChanges();
  // The row isn't removed here. It keeps its place until `reload` brings a list without it.
  const end = (id: string) =>
    void change(id, () => carryOut('DELETE /sessions/:id', { id }), { done: reload });
  return (
    <Screen>
      <Header title={t('settings.devicesSettings')} />
      <SafeScrollView contentContainerStyle={styles.content}>
        <Hint>{t('security.deviceLimit')}</Hint>
        {loaded.kind === 'ready' ? (
          <FocusArea isList>
            <Section>
              {loaded.value.map((session) => (
                <Session
                  key={session.id}
                  {...session}
                  isEnding={changing.has(session.id)}
                  onEnd={() => end(session.id)}
                />
              ))}
            </Section>
          </FocusArea>
        ) : (
          <ScreenAwaited loaded={loaded} retry={reload} />
        )}
      </SafeScrollView>
    </Screen>
  );
}

/**
 * The whole session record is spread into the row, and these two props add what the list knows
 * about its progress.
 */
interface SessionProps extends SessionRecord {
  isEnding: boolean;
  onEnd: () => void;
}

/** A text with the platform and the time of the last visit, as far as they are known. */
function activity(
  platform: string | undefined,
  seen: SessionRecord['last_seen'],
): string | undefined {
  // Falsy if there is no time to show, which the two lines below rely on.
  const time = listTime(seen);
  // An empty platform is treated like a missing one. With neither platform nor time the result is
  // undefined, and `ActionRow` then draws no second line.
  if (!platform) return time ? t('security.lastSeen', { date: time }) : undefined;
  // With the platform "Android" and a known time, the text has both; without a time it is just
  // "Android".
  return time ? t('settings.lastActiveSessions', { arg1: platform, arg2: time }) : platform;
}

function Session({ device, platform, last_seen: seen, current, isEnding, onEnd }: SessionProps) {
  // `||` also replaces an empty device name, which `??` would let through as a blank title. The
  // same name tells the button whose session it ends.
  const name = device || t('settings.deviceSessions');
  return (
    <ActionRow icon="devices" title={name} sub={activity(platform, seen)}>
      {current ? (
        <Pill text={t('settings.thisDeviceSessions')} />
      ) : (
        <Button
          small
          kind="secondary"
          title={t('settings.signOutSessions')}
          about={name}
          loading={isEnding}
          onPress={onEnd}
        />
      )}
    </ActionRow>
  );
}

const styles = StyleSheet.create({ content: { paddingTop: 8 } });
