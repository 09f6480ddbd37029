/*
 * Lays out one person as a row: the avatar, then the name with the username under it, then
 * whatever the caller passes as children. The username line is left out when it is missing or
 * empty. The names take the remaining width and are cut to one line each, so that long ones don't
 * push the actions out of the row.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import type { UserRecord } from '@/lib/records';
import { Avatar, Txt } from '../kit';

interface PersonRowProps {
  person: UserRecord;
  /** The actions for this person, at the end of the row. */
  children: ReactNode;
}

/** A person in a community's settings. */
export const PersonRow = ({ person, children }: PersonRowProps) => (
  <View style={styles.row}>
    <Avatar uri={person.avatar} name={person.name} seed={person.id} size={40} />
    <View style={styles.names}>
      <Txt w="bold" numberOfLines={1}>
        {localizeDisplayName(person.name)}
      </Txt>
      {person.username ? (
        <Txt size={13} dim={3} numberOfLines={1}>
          {isolateLtr(`@${person.username}`)}
        </Txt>
      ) : null}
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  names: { flex: 1, minWidth: 0 },
});
