import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { commaList } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { Avatar, leavesFocus, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { useIsCramped } from '../use-is-cramped';
import { fetchMembers, knownMembers, matching } from './mentions';

export interface MentionBarProps {
  chatId: string;
  query: string;
  meId: string;
  onPick: (username: string) => void;
}

const ROW = 48;
const HIGHEST = 220;
/** Where there is little room, the field below has to stay in sight. */
const LOWEST = 2.5 * ROW;

/** Members to mention, while their handle is being typed. */
export function MentionBar({ chatId, query, meId, onPick }: MentionBarProps) {
  const theme = useTheme();
  const maxHeight = useIsCramped() ? LOWEST : HIGHEST;
  const [members, setMembers] = useState(() => knownMembers(chatId));
  useEffect(() => {
    let isWanted = true;
    fetchMembers(chatId).then(
      (list) => isWanted && setMembers(list),
      () => undefined, // the next "@" asks again
    );
    return () => void (isWanted = false);
  }, [chatId]);
  const offered = matching(members, query, meId);
  if (offered.length === 0) return null;
  return (
    <ScrollView
      keyboardShouldPersistTaps="always"
      style={[styles.box, { maxHeight, borderBottomColor: theme.line }]}
    >
      {offered.map(({ id, name, username, avatar }) => (
        <Press
          key={id}
          accessibilityLabel={commaList([name, `@${username}`])}
          onPress={() => onPick(username)}
          style={styles.row}
          {...leavesFocus}
        >
          <Avatar uri={avatar} name={name} seed={id} size={32} />
          <Txt w="bold" numberOfLines={1} style={styles.name}>
            {name}
          </Txt>
          <Txt dim={2} numberOfLines={1} style={styles.handle}>
            {`${LRM}@${username}`}
          </Txt>
        </Press>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  box: { flexGrow: 0, borderBottomWidth: StyleSheet.hairlineWidth },
  row: {
    minHeight: ROW,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 12,
    paddingVertical: 6,
  },
  // The handle gives way: people are known by their names.
  name: { flexShrink: 0, maxWidth: '55%', paddingHorizontal: 0 },
  handle: { flexShrink: 1, minWidth: 0, paddingHorizontal: 0 },
});
