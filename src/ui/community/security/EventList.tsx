/*
 * Shows security events in a list of cards, each with an optional action. The caller supplies the
 * actions and the header, so one list serves both the community's tab, which passes neither, and
 * the platform's log.
 */
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import type { SecurityEventRecord } from '@/lib/records';
import {
  Empty,
  FocusArea,
  LongList,
  RowGuard,
  TextColumn,
  useScreenBottomPadding,
} from '../../kit';
import { EventCard } from './EventCard';

/**
 * A rough height for the list to plan with.
 */
const USUAL_CARD = 130;

interface EventListProps {
  events: SecurityEventRecord[];
  header?: ReactElement | null;
  /** Returns the button for an event. */
  actionFor?: (event: SecurityEventRecord) => ReactNode;
  /** Other values that the buttons depend on. */
  state?: unknown;
}

/**
 * `state` is handed on as `extraData`. Rows depend on the events, so without it a button could
 * keep its old look when something outside the events changes.
 */
export function EventList({ events, header, actionFor, state }: EventListProps) {
  const paddingBottom = useScreenBottomPadding();
  return (
    <FocusArea style={styles.area}>
      <LongList
        data={events}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <RowGuard of={item}>
            <TextColumn>
              <EventCard event={item}>{actionFor?.(item)}</EventCard>
            </TextColumn>
          </RowGuard>
        )}
        extraData={state}
        recycleItems
        estimatedItemSize={USUAL_CARD}
        ListHeaderComponent={header}
        ListEmptyComponent={<Empty icon="shield" title={t('security.noEvents')} />}
        contentContainerStyle={{ paddingBottom }}
        style={styles.area}
      />
    </FocusArea>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
