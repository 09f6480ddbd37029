/*
 * Draws one person as a checkbox row with avatar, name, role and a round mark. It keeps no state:
 * the parent says whether the row is ticked or disabled and changes the selection in `onPress`.
 */
import { StyleSheet, View } from 'react-native';
import { commaList } from '@/i18n/format';
import { personName } from '@/i18n/server';
import type { MemberRecord } from '@/lib/records';
import { Avatar, Icon, Press, underWhite } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { NameWithRole } from '../../message/NameWithRole';
import { roleLabel } from '../../message/role-label';

interface PersonRowProps {
  member: MemberRecord;
  isSelected: boolean;
  /**
   * `PeopleFilter` sets this for unticked rows once its limit is reached, so a ticked person can
   * still be removed.
   */
  disabled: boolean;
  onPress: () => void;
}

/** One of the people to choose from. */
export function PersonRow({ member, isSelected, disabled, onPress }: PersonRowProps) {
  const theme = useTheme();
  const fill = underWhite(theme, theme.accent);
  // For an anonymous member the picture is held back even if the record has one, while `id` still
  // seeds the avatar.
  const { id, anon, avatar, role, title } = member;
  const name = personName(member);
  // Plain and anonymous members get an empty role. The spoken label and the visible row use this
  // same value, so they agree.
  const post = anon || role === 'member' ? '' : roleLabel(role, title);
  return (
    <Press
      accessibilityRole="checkbox"
      accessibilityState={{ checked: isSelected }}
      accessibilityLabel={commaList([name, post])}
      disabled={disabled}
      onPress={onPress}
      style={styles.person}
    >
      <Avatar uri={anon ? null : avatar} name={name} seed={id} size={38} />
      <NameWithRole name={name} post={post} style={styles.name} />
      <View
        style={[
          styles.mark,
          isSelected ? { backgroundColor: fill, borderColor: fill } : { borderColor: theme.ink3 },
        ]}
      >
        {isSelected && <Icon name="check" size={16} color={theme.accentInk} width={2.5} />}
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  person: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, minWidth: 0 },
  mark: {
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
