/*
 * Draws one member as a row: avatar, name, a second line about their identity, and a label for
 * their role or title. The row keeps no state, and its caller decides what it can do. Without
 * onPress the body is a plain view, and without onActions both the long press and the More button
 * are gone. Both handlers are called with the member.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { handleLabel } from '@/i18n/text';
import type { MemberRecord } from '@/lib/records';
import { Avatar, Icon, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { roleLabel } from '../../message/role-label';
import { MoreButton } from '../MoreButton';

interface MemberRowProps {
  member: MemberRecord;
  isMe: boolean;
  /** An action for the member is being sent. */
  isBusy: boolean;
  /** Missing if a tap does nothing. */
  onPress?: (member: MemberRecord) => void;
  /** Missing if there are no actions for this member. */
  onActions?: (member: MemberRecord) => void;
}

/** The member's username, or a note that it is hidden; and whether they are muted. */
function secondLine({ username, anon, alias, muted }: MemberRecord): string {
  const identity = handleLabel(username) ?? t('chat.info.identityHiddenId');
  // The alias is mentioned only beside a visible username. Without one, `identity` already says
  // that the member is hidden.
  const hidden = anon && username && alias ? t('chat.info.hiddenAsId', { alias }) : '';
  // The parts are joined with nothing between them, so the translated texts must bring their own
  // spaces or separators.
  return identity + hidden + (muted ? t('chat.info.muted') : '');
}

/**
 * memo compares the props by identity, so a changed member must arrive as a new object, as
 * withChange makes it. A record changed in place would leave the old row on screen.
 */
export const MemberRow = memo(function MemberRow({
  member,
  isMe,
  isBusy,
  onPress,
  onActions,
}: MemberRowProps) {
  const theme = useTheme();
  const { id, avatar, role, title, verified } = member;
  const name = localizeDisplayName(member.name);
  const post = roleLabel(role, title);
  // Used twice: as the visible second line, and in the spoken label of the pressable body, after
  // the name and the post.
  const sub = secondLine(member);
  const content = (
    <>
      <Avatar uri={avatar} name={name} seed={id} size={44} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Txt w="bold" size={16} numberOfLines={1} style={styles.name}>
            {name}
          </Txt>
          {isMe && (
            <Txt w="bold" size={16}>
              {t('chat.info.youId').trim()}
            </Txt>
          )}
          {verified && <Icon name="verified" size={16} color={theme.accent} />}
        </View>
        <Txt size={13} dim={3} numberOfLines={2}>
          {sub}
        </Txt>
      </View>
      {post !== '' && (
        <Txt size={12.5} color={theme.accent} numberOfLines={2} style={styles.post}>
          {post}
        </Txt>
      )}
    </>
  );
  // The More button stands beside the pressable body, not inside it, so each has its own press.
  // isBusy reaches only that button; the body still responds while an action is being sent.
  // Without the button, `alone` widens the end padding from 6 to 10.
  return (
    <View
      style={[
        styles.row,
        !onActions && styles.alone,
        { backgroundColor: theme.surface, borderBottomColor: theme.line },
      ]}
    >
      {onPress ? (
        <Press
          id={`member-${id}`}
          accessibilityLabel={commaList([name, post, sub])}
          onPress={() => onPress(member)}
          onLongPress={onActions && (() => onActions(member))}
          style={styles.person}
        >
          {content}
        </Press>
      ) : (
        <View style={styles.person}>{content}</View>
      )}
      {onActions && (
        <MoreButton of={id} name={name} isBusy={isBusy} onPress={() => onActions(member)} />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingEnd: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  alone: { paddingEnd: 10 },
  person: {
    flex: 1,
    minWidth: 0,
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingStart: 16,
    paddingEnd: 6,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  name: { flexShrink: 1, paddingHorizontal: 0 },
  post: { maxWidth: '32%' },
});
