/*
 * Shows either recommended communities or search results, depending on the text in the header. One
 * hook supplies the text and the loaded data, and another handles joining and can reload the same
 * data. The results are worked out once per render and shared by the spoken count, the empty
 * notice and the list.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { toast } from '@/lib/toast';
import { useListJoining } from '../joining/use-list-joining';
import {
  columns,
  Empty,
  Row,
  Screen,
  ScreenAwaited,
  useFailureNotice,
  useSpokenResults,
} from '../kit';
import { ExploreHeader } from './ExploreHeader';
import { countOf, foundIn } from './found';
import { Results } from './Results';
import { useExplore } from './use-explore';

/** Recommended communities, and a search. */
export function Explore() {
  const { text, write, isSearch, loaded, reload } = useExplore();
  const { joining, join } = useListJoining({
    reload,
    needsAccess: () => toast(t('explore.thisCommunityIsForSubscribersOnlySignIn'), 'err'),
  });
  useFailureNotice(loaded);
  // Null until the data is ready, which leads to the waiting or failure view below.
  const found = loaded.kind === 'ready' ? foundIn(loaded.value, isSearch) : null;
  // The count is passed only for a search with results at hand; a finished search without matches
  // passes 0, not null.
  useSpokenResults(text, isSearch && found ? countOf(found) : null);
  // The differing keys mount a new scroll view when a search begins or ends, so its results start
  // at the top. An empty answer gets the notice only in a search.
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
        ) : isSearch && countOf(found) === 0 ? (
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

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingBottom: 24 },
  create: { marginTop: 12 },
});
