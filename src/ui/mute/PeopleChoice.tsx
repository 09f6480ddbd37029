/*
 * Lets the user pick up to a fixed number of members, each in a row that works as a checkbox. The
 * members arrive in a loading state, so until they are ready a waiting view with a retry takes the
 * place of the rows. The selection belongs to the parent, which gets a whole new list of ids at
 * each press. The clear button and the limit note depend on that list alone and show even while
 * the members load.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import type { MemberRecord } from '@/lib/records';
import { Avatar, Button, Icon, ListAwaited, type Loaded, Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { MOST_PEOPLE } from './mute-choice';

interface PeopleChoiceProps {
  members: Loaded<readonly MemberRecord[]>;
  retry: () => void;
  selected: readonly string[];
  onChange: (selected: string[]) => void;
  disabled: boolean;
}

/** The people whose messages still cause notifications. */
export function PeopleChoice({ members, retry, selected, onChange, disabled }: PeopleChoiceProps) {
  // At 50 the unselected rows are disabled, while the selected ones still work, so that one can be
  // swapped for another. A selected id counts even if it has no row here; the clear button removes
  // it too.
  const isFull = selected.length >= MOST_PEOPLE;
  return (
    <>
      <Txt size={13} dim={2}>
        {t('chat.info.youllOnlyGetNotificationsFromThePeopleId')}
      </Txt>
      {members.kind === 'ready' ? (
        <View>
          {members.value.map((member) => {
            const isSelected = selected.includes(member.id);
            return (
              <MemberRow
                key={member.id}
                member={member}
                isSelected={isSelected}
                disabled={disabled || (isFull && !isSelected)}
                onPress={() =>
                  onChange(
                    isSelected
                      ? selected.filter((id) => id !== member.id)
                      : [...selected, member.id],
                  )
                }
              />
            );
          })}
          {members.value.length === 0 && <Txt dim={2}>{t('mute.noPeople')}</Txt>}
        </View>
      ) : (
        <ListAwaited loaded={members} retry={retry} />
      )}
      {selected.length > 0 && (
        <Button
          kind="ghost"
          small
          title={t('mute.clearPeople')}
          onPress={() => onChange([])}
          disabled={disabled}
        />
      )}
      {isFull && (
        <Txt size={13} dim={2} accessibilityLiveRegion="polite">
          {t('mute.peopleLimit')}
        </Txt>
      )}
    </>
  );
}

interface MemberRowProps {
  member: MemberRecord;
  isSelected: boolean;
  disabled: boolean;
  onPress: () => void;
}

function MemberRow({ member, isSelected, disabled, onPress }: MemberRowProps) {
  const theme = useTheme();
  // Used for both the screen reader and the visible text. The avatar is seeded with the id, which
  // tells apart two members of the same name.
  const name = localizeDisplayName(member.name);
  return (
    <Press
      accessibilityRole="checkbox"
      accessibilityState={{ checked: isSelected }}
      accessibilityLabel={name}
      disabled={disabled}
      onPress={onPress}
      style={styles.member}
    >
      <Avatar uri={member.avatar} name={name} seed={member.id} size={30} />
      <Txt numberOfLines={1} style={styles.name}>
        {name}
      </Txt>
      <Icon
        name={isSelected ? 'check' : 'plus'}
        size={18}
        color={isSelected ? theme.accent : theme.ink3}
      />
    </Press>
  );
}

const styles = StyleSheet.create({
  member: { minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flex: 1, minWidth: 0 },
});
