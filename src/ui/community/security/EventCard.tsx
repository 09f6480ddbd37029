/*
 * Draws a security event as a card: its title, a line for each group of facts, the time, and below
 * them what the caller passes as children, such as an unlock button.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SecurityEventRecord } from '@/lib/records';
import { Facts, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { moment } from './devices';
import { eventFacts, eventTitle } from './events';

interface EventCardProps {
  event: SecurityEventRecord;
  children?: ReactNode;
}

/**
 * The groups of facts have no ids, so their index is the key. The first group keeps the normal
 * color, the others are dimmed.
 */
export function EventCard({ event, children }: EventCardProps) {
  const theme = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <Txt w="bold" size={15}>
        {eventTitle(event)}
      </Txt>
      {eventFacts(event).map((facts, index) => (
        <Facts key={index} size={14} dim={index === 0 ? undefined : 2} of={facts} />
      ))}
      <Facts size={12.5} dim={3} of={[moment(event.at)]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    alignItems: 'flex-start',
    gap: 2,
    padding: 14,
    marginHorizontal: 12,
    marginTop: 10,
    borderRadius: radius.l,
  },
});
