import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { joinDiscoveredChat } from '@/lib/discovery';
import { router } from '@/lib/navigation';
import type { ListedChatRecord } from '@/lib/records';
import {
  columns,
  Empty,
  Row,
  Screen,
  ScreenAwaited,
  toast,
  useChange,
  useFailureNotice,
} from '../kit';
import { ExploreHeader } from './ExploreHeader';
import { foundIn, isNothing } from './found';
import { Results } from './Results';
import { useExplore } from './use-explore';

/** Where people look around: what the server recommends, and what it finds. */
export function Explore() {
  const { text, write, isSearch, loaded, reload } = useExplore();
  const { joining, join } = useJoining(reload);
  useFailureNotice(loaded);
  const found = loaded.kind === 'ready' ? foundIn(loaded.value, isSearch) : null;
  return (
    <Screen>
      <ExploreHeader text={text} onChange={write} />
      <ScrollView
        key={isSearch ? 'search' : 'browse'}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[columns.text, styles.content]}
      >
        {!isSearch && <NewCommunity />}
        {!found ? (
          <ScreenAwaited loaded={loaded} retry={reload} />
        ) : isSearch && isNothing(found) ? (
          <Empty
            icon="search"
            title={t('explore.noResultsFoundExplore')}
            sub={t('explore.tryAnotherNameOrUseThePublicExplore')}
          />
        ) : (
          <Results found={found} isSearch={isSearch} joining={joining} onJoin={join} />
        )}
      </ScrollView>
    </Screen>
  );
}

const NewCommunity = () => (
  <View style={styles.create}>
    <Row
      icon="plus"
      title={t('explore.createACommunityExplore')}
      sub={t('brand.creationOptions')}
      onPress={() => router.push('/community/new')}
    />
  </View>
);

/** Joining a community from its card. */
function useJoining(reload: () => void) {
  const [isJoining, change] = useChange();
  const [chatId, setChatId] = useState<string | null>(null);
  const join = (chat: ListedChatRecord) => {
    const work = (stays: () => boolean) => {
      setChatId(chat.id);
      return joinDiscoveredChat(chat, stays);
    };
    const done = (outcome: string, stays: () => boolean) => {
      if (['member', 'needs_verify', 'join_form'].includes(outcome)) return;
      if (outcome !== 'needs_access') reload();
      if (!stays()) return;
      if (outcome === 'needs_access') {
        toast(t('explore.thisCommunityIsForSubscribersOnlySignIn'), 'err');
      } else {
        toast(t('explore.joinRequestSentWellLetYouKnowExplore'));
      }
    };
    void change(work, { done });
  };
  return { joining: isJoining ? chatId : null, join };
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingBottom: 24 },
  create: { marginTop: 12 },
});
