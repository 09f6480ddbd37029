import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { clock, dayLabel } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { openScreen } from '../../common/open-screen';
import { Facts, legible, Pill, Press, ScreenAwaited, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';
import { ConsolePages } from '../ConsolePages';
import { ListHeading } from '../ListHeading';
import type { Hit, SearchResults } from './use-staff-search';

/** The results so far, with a button to search the remaining communities. */
export function Hits({ results }: { results: SearchResults }) {
  const { loaded, reload } = results;
  const found = loaded.kind === 'ready' ? loaded.value : undefined;
  if (found?.hits.length === 0 && loaded.kind === 'ready' && loaded.failure !== undefined) {
    // An empty result of an earlier word says nothing about this one.
    return <ScreenAwaited loaded={{ kind: 'failed', error: loaded.failure }} retry={reload} />;
  }
  return (
    <ConsolePages
      key={found?.word}
      pages={results}
      itemsOf={({ hits }) => hits}
      more={t('admin.continueSearchingTheRemainingCommunitiesSearch')}
      keyOf={({ place }) => String(place)}
      none={{ icon: 'search', title: t('chats.noResultsChats') }}
      header={
        found && (
          <ListHeading>
            {t('admin.searchSummary', {
              results: found.hits.length,
              communities: found.communities,
            })}
          </ListHeading>
        )
      }
    >
      {(hit) => <HitCard hit={hit} />}
    </ConsolePages>
  );
}

function HitCard({ hit: { chat, message } }: { hit: Hit }) {
  const theme = useTheme();
  const { created_at: at, sender, text, seq } = message;
  return (
    <Press haptic={false} onPress={() => openScreen('admin/chat', chat.id, { seq: String(seq) })}>
      <ConsoleCard>
        <View style={styles.head}>
          <Txt w="bold" numberOfLines={1} style={styles.title}>
            {chat.title}
          </Txt>
          {chat.visibility === 'private' && <Pill text={t('admin.privateSearch')} />}
        </View>
        <Facts size={12.5} dim={3} of={[dayLabel(at), clock(at)]} />
        {sender && (
          <Txt size={14} color={legible(theme.accent, theme.surface)}>
            {localizeDisplayName(sender.name)}
          </Txt>
        )}
        {text ? (
          <Txt textFlow="content" numberOfLines={6}>
            {text}
          </Txt>
        ) : null}
      </ConsoleCard>
    </Press>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flexShrink: 1 },
});
