/*
 * Shows a community's statistics to its team, with a choice of period above them. CommunityPage
 * gets the condition and a function for the content, so `Figures`, which does the loading, is
 * created when that function is called. The chosen period is part of the request, and one answer
 * feeds the cards, the charts and the rankings.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { ask } from '@/lib/ask';
import { useStore } from '@/lib/store';
import { CommunityPage } from '../../common/CommunityPage';
import { SafeScrollView, ScreenAwaited, Steps, useLoad } from '../../kit';
import { Charts } from './Charts';
import { FigureCards } from './FigureCards';
import { type Period, periodLabel, PERIODS } from './figures';
import { Rankings } from './Rankings';

export function Insights({ id }: { id: string }) {
  // Undefined while the chat isn't in the store; the page then has no subtitle.
  const title = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  return (
    <CommunityPage
      id={id}
      title={t('settings.statisticsSettings')}
      subtitle={title}
      may={({ isTeam }) => isTeam}
    >
      {() => <Figures id={id} />}
    </CommunityPage>
  );
}

function Figures({ id }: { id: string }) {
  const [days, setDays] = useState<Period>(30);
  // The key holds the chat and the period, so a change of either asks for new figures. The time
  // zone's sign is turned because JavaScript counts the minutes from local time to UTC: two hours
  // ahead of UTC gives -120, and 120 is sent.
  const { loaded, reload } = useLoad(`${id} ${days}`, () =>
    ask('GET /chats/:id/insights', { id, query: { days, tz: -new Date().getTimezoneOffset() } }),
  );
  return (
    <SafeScrollView>
      <Steps
        evenly
        values={PERIODS}
        value={days}
        onChange={setDays}
        accessibilityLabel={t('settings.statisticsSettings')}
        label={periodLabel}
      />
      {loaded.kind === 'ready' ? (
        <View style={styles.cards}>
          <FigureCards insights={loaded.value} />
          <Charts insights={loaded.value} />
          <Rankings id={id} insights={loaded.value} />
        </View>
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({ cards: { gap: 10, padding: 12 } });
