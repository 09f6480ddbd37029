import { useEffect, useState } from 'react';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { sync, useStore } from '@/lib/store';
import { hasSynced } from '@/lib/store/chats/sync';
import { Button, Empty, SettingsLoadState } from '../kit';

type Answer = 'awaited' | 'failed' | 'there';

async function firstAnswer(): Promise<Answer> {
  await sync();
  // The sync that was joined may have been the last account's.
  if (!hasSynced()) await sync();
  return hasSynced() ? 'there' : 'failed';
}

/** Whether the server has sent the chats. Until then, an empty list means nothing. */
function useFirstAnswer(): [answer: Answer, retry: () => void] {
  const isOnline = useStore(({ online }) => online);
  const [answer, setAnswer] = useState<Answer>(() => (hasSynced() ? 'there' : 'awaited'));
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    let isShown = true;
    void firstAnswer().then((found) => {
      if (isShown) setAnswer(found);
    });
    return () => {
      isShown = false;
    };
  }, [attempt, isOnline]);
  const retry = () => {
    setAnswer('awaited');
    setAttempt(attempt + 1);
  };
  // Offline, the app reconnects by itself, and the header says so.
  return [answer === 'failed' && !isOnline ? 'awaited' : answer, retry];
}

/** Shown when the whole list is empty. */
export function NoChats() {
  const [answer, retry] = useFirstAnswer();
  // The list follows the store with a delay, so it may not show new chats yet.
  const hasChats = useStore(({ chatOrder }) => chatOrder.length > 0);
  if (answer !== 'there' || hasChats) {
    return (
      <SettingsLoadState
        error={answer === 'failed' ? t('api.somethingWentWrongTryAgain') : null}
        retry={retry}
      />
    );
  }
  return (
    <Empty
      icon="compass"
      title={t('chats.youHaventJoinedAnyCommunitiesYetChats')}
      sub={t('chats.joinACommunityThatInterestsYouOrChats')}
      action={
        <Button title={t('_layout.exploreLayout')} onPress={() => router.push('/(tabs)/explore')} />
      }
    />
  );
}
