import { useEffect, useState } from 'react';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { sync, useStore } from '@/lib/store';
import { hasSynced } from '@/lib/store/chats/sync';
import { Button, Empty, SettingsLoadState } from '../kit';

type Answer = 'awaited' | 'failed' | 'there';

async function firstAnswer(): Promise<Answer> {
  await sync();
  // The run that was joined may have been the last account's.
  if (!hasSynced()) await sync();
  return hasSynced() ? 'there' : 'failed';
}

/** Whether the server has said which chats there are. Until then an empty list says nothing. */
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
  // The app connects again by itself, and the header says that it waits.
  return [answer === 'failed' && !isOnline ? 'awaited' : answer, retry];
}

/** In place of the whole list. */
export function NoChats() {
  const [answer, retry] = useFirstAnswer();
  // The list follows the store in calm steps: there may be chats that it doesn't show yet.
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
