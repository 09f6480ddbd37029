import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { screenOf } from '@/lib/screens';
import { sync, useStore } from '@/lib/store';
import { hasSyncFailed } from '@/lib/store/chats/sync';
import {
  Button,
  Empty,
  Header,
  SafeScrollView,
  Screen,
  SettingsLoadState,
  useScreenFocus,
  useVisit,
} from '../kit';

/** A chat opened by a link may not be in the store before the first sync. */
const ARRIVAL_MS = 1_500;

type Answer = 'awaited' | 'failed' | 'there';

/** Syncs the chat list before the chat counts as missing: a recent join may not be in it yet. */
function useNewestList(isNeeded: boolean): [answer: Answer, retry: () => void] {
  const isOnline = useStore(({ online }) => online);
  const [answer, setAnswer] = useState<Answer>('awaited');
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (!isNeeded) return undefined;
    let isShown = true;
    const ask = async () => {
      await sync(true);
      await sync(); // waits for a sync started meanwhile
      if (!isShown) return;
      setAnswer((known) => (known === 'there' || !hasSyncFailed() ? 'there' : 'failed'));
    };
    void ask();
    return () => {
      isShown = false;
    };
  }, [attempt, isNeeded, isOnline]);
  const retry = () => {
    setAnswer('awaited');
    setAttempt(attempt + 1);
  };
  return [isNeeded ? answer : 'there', retry]; // the chat's own record may have arrived meanwhile
}

/** Sends users who were never members to the community's page, where they can join. */
function useWayIn(id: string, isNeeded: boolean): void {
  const visit = useVisit();
  const isInFront = useScreenFocus();
  useEffect(() => {
    const stays = isNeeded && isInFront ? visit() : null;
    if (stays) router.run((bound) => bound.replace(screenOf('group', id)), stays);
  }, [id, isInFront, isNeeded, visit]);
}

interface NoChatProps {
  id: string;
  /** The store has this chat's record, without a role for the user. */
  isTold: boolean;
  /** The user was never a member while this screen was open. */
  isStranger: boolean;
}

/** Shown in place of a chat that the user is not a member of. */
export function NoChat({ id, isTold, isStranger }: NoChatProps) {
  const [answer, retry] = useNewestList(!isTold);
  useWayIn(id, isStranger && answer === 'there');
  const isOnline = useStore(({ online }) => online);
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), ARRIVAL_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Screen>
      <Header title={isLate ? t('chat.communityId') : ''} />
      {isLate &&
        (answer === 'there' && !isStranger ? (
          <NotMember />
        ) : (
          <SettingsLoadState
            error={
              answer === 'failed'
                ? t(isOnline ? 'api.somethingWentWrongTryAgain' : 'api.offline')
                : null
            }
            retry={retry}
          />
        ))}
    </Screen>
  );
}

const NotMember = () => (
  <SafeScrollView contentContainerStyle={styles.centred}>
    <Empty
      icon="chats"
      title={t('chat.youreNoLongerAMemberOfThisId')}
      sub={t('chat.anAdminMayHaveRemovedYouOrId')}
      action={<Button title={t('chat.backToChatsId')} onPress={() => router.replace('/')} />}
    />
  </SafeScrollView>
);

const styles = StyleSheet.create({ centred: { flexGrow: 1, justifyContent: 'center' } });
