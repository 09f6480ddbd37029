import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { Button, Empty, Header, SafeScrollView, Screen } from '../kit';

/** A chat that was opened by a link may still arrive with the first synchronisation. */
const ARRIVAL_MS = 1_500;

/** Stands in for a chat that the user is not in. */
export function NoChat() {
  const [isCertain, setCertain] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setCertain(true), ARRIVAL_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Screen>
      <Header title={isCertain ? t('chat.communityId') : ''} />
      {isCertain && (
        <SafeScrollView contentContainerStyle={styles.centred}>
          <Empty
            icon="chats"
            title={t('chat.youreNoLongerAMemberOfThisId')}
            sub={t('chat.anAdminMayHaveRemovedYouOrId')}
            action={<Button title={t('chat.backToChatsId')} onPress={() => router.replace('/')} />}
          />
        </SafeScrollView>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { flexGrow: 1, justifyContent: 'center' } });
