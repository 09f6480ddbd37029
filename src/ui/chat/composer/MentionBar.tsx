/*
 * Lists the chat members that match the handle being typed and reports the chosen username through
 * `onPick`. Members known at mount show at once, and a fetch then replaces them. Filtering runs on
 * every render, and its result feeds the rows, the key handling and the spoken count alike. A row
 * can be pressed, or marked with the arrow keys and picked while the text field keeps the focus.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, type View } from 'react-native';
import { commaList } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { announce } from '@/platform/announce';
import { takeKeys } from '@/platform/keys';
import { Avatar, leavesFocus, Press, Txt, useSpokenResults } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { useIsCramped } from '../use-is-cramped';
import { fetchMembers, knownMembers, matching, type Mentionable } from './mentions';

export interface MentionBarProps {
  chatId: string;
  query: string;
  meId: string;
  onPick: (username: string) => void;
}

const ROW = 48;
/**
 * Four rows at their least height of 48 take 192, so the fifth is cut partway and shows that the
 * list scrolls.
 */
const HIGHEST = 220;
/** With little room, the field below must stay in view. */
const LOWEST = 2.5 * ROW;

const spokenName = ({ name, username }: Mentionable) => commaList([name, `@${username}`]);

/** The member marked by arrow keys while the field has the focus. Enter picks, Escape unmarks. */
function useMarkedByKeys(offered: readonly Mentionable[], onPick: (username: string) => void) {
  const [markedId, setMarkedId] = useState<string | null>(null);
  // The mark is kept by id, not by position, so it stays on the same member while typing narrows
  // the list. If that member drops out, `at` is -1 and `marked` is undefined.
  const at = offered.findIndex(({ id }) => id === markedId);
  const marked = offered[at];
  const press = useEffectEvent(({ key, shiftKey, target }: KeyboardEvent): boolean => {
    // An empty list has to leave here, because the remainder by its length below would be NaN.
    if (!(target as HTMLElement).matches('textarea') || offered.length === 0) return false;
    if (key === 'ArrowDown' || key === 'ArrowUp') {
      // Both ends wrap. With three rows, down from the last gives 3 % 3 = 0, the first. Up from
      // the first gives -1, which `at()` reads as the last. With no mark, down starts at the first
      // row and up at the last.
      const next = key === 'ArrowDown' ? at + 1 : Math.max(at, 0) - 1;
      const member = offered.at(next % offered.length)!;
      setMarkedId(member.id);
      announce(spokenName(member));
      return true;
    }
    if (!marked || shiftKey) return false;
    if (key === 'Escape') setMarkedId(null);
    else if (key === 'Enter' || key === 'Tab') onPick(marked.username);
    else return false;
    return true;
  });
  // Registered once: the effect event sees the list and `onPick` of the latest render, so no
  // dependencies are needed.
  useEffect(() => takeKeys((event) => press(event)), []);
  return marked;
}

/** Only used in the page, where keys can mark a row. */
const bringIntoSight = (row: View | null) =>
  (row as unknown as HTMLElement | null)?.scrollIntoView({ block: 'nearest' });

/** Offers members while a handle is being typed. */
export function MentionBar({ chatId, query, meId, onPick }: MentionBarProps) {
  const theme = useTheme();
  const maxHeight = useIsCramped() ? LOWEST : HIGHEST;
  const [members, setMembers] = useState(() => knownMembers(chatId));
  useEffect(() => {
    // Cleared on cleanup, so that a late answer for a previous chat can't replace the members of
    // the current one.
    let isWanted = true;
    fetchMembers(chatId).then(
      (list) => isWanted && setMembers(list),
      () => undefined, // the next "@" asks again
    );
    return () => void (isWanted = false);
  }, [chatId]);
  const offered = matching(members, query, meId);
  const marked = useMarkedByKeys(offered, onPick);
  useSpokenResults(query, offered.length > 0 ? offered.length : null);
  if (offered.length === 0) return null;
  return (
    <ScrollView
      keyboardShouldPersistTaps="always"
      style={[styles.box, { maxHeight, borderBottomColor: theme.line }]}
    >
      {offered.map((member) => (
        <Press
          key={member.id}
          ref={member === marked ? bringIntoSight : undefined}
          accessibilityLabel={spokenName(member)}
          onPress={() => onPick(member.username)}
          style={[styles.row, member === marked && { backgroundColor: theme.accentSoft }]}
          {...leavesFocus}
        >
          <Avatar uri={member.avatar} name={member.name} seed={member.id} size={32} />
          <Txt w="bold" numberOfLines={1} style={styles.name}>
            {member.name}
          </Txt>
          <Txt dim={2} numberOfLines={1} style={styles.handle}>
            {`${LRM}@${member.username}`}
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
  // The handle is cut off first: people are known by their names.
  name: { flexShrink: 0, maxWidth: '55%', paddingHorizontal: 0 },
  handle: { flexShrink: 1, minWidth: 0, paddingHorizontal: 0 },
});
