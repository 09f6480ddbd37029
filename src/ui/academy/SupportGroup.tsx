/*
 * Draws one group as a card with its title, member count, status and description, and ends it with
 * the way in. WayIn decides from status, visibility and isTeaching whether the user gets a button,
 * an explanation or nothing. No state is kept here: a press only calls onJoin, and the caller
 * tells opening a chat from asking to join.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { members } from '@/i18n/format';
import type { SupportGroupRecord } from '@/lib/records';
import { Avatar, Button, Pill, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';

interface SupportGroupProps {
  group: SupportGroupRecord;
  /** The user belongs to the academy's staff, who can open every group. */
  isTeaching: boolean;
  /**
   * True while a join of this very group is running; its button then shows as loading.
   */
  isJoining: boolean;
  onJoin: () => void;
}

/**
 * The result is appended directly to the member count, so a separator has to be part of the texts
 * themselves. A visibility other than 'request' and 'private' adds nothing.
 */
const entrance = ({ visibility }: SupportGroupRecord): string => {
  if (visibility === 'request') return t('academy.approvalRequiredHandle');
  return visibility === 'private' ? t('academy.byInvitationOnlyHandle') : '';
};

/** A group of an academy's students, with the button to join or open it. */
export function SupportGroup(props: SupportGroupProps) {
  const theme = useTheme();
  const { group } = props;
  // A null count hides the whole line, including the entrance text after it, whereas a count of 0
  // is still shown.
  const { id, title, about, member_count: count, status } = group;
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <View style={styles.top}>
        <Avatar name={title} seed={id} size={46} />
        <View style={styles.words}>
          <Txt w="bold" size={16} accessibilityRole="header" aria-level={3}>
            {title}
          </Txt>
          {count != null && (
            <Txt size={13} dim={2}>
              {members(count) + entrance(group)}
            </Txt>
          )}
        </View>
        {status === 'member' && <Pill text={t('explore.memberExplore')} />}
      </View>
      {status === 'pending' && (
        <View style={styles.state}>
          <Pill text={t('academy.pendingApprovalHandle')} color={theme.warn} bg={theme.surface2} />
        </View>
      )}
      {!!about && <Txt textFlow="content">{about}</Txt>}
      <WayIn {...props} />
    </View>
  );
}

/**
 * The order of the checks matters: a ban or a waiting request is settled before visibility is
 * looked at, so a banned user gets no button even in a public group.
 */
function WayIn({ group, isTeaching, isJoining, onJoin }: SupportGroupProps) {
  const theme = useTheme();
  const { status, visibility, title } = group;
  const isMember = status === 'member';
  if (status === 'banned') {
    return <Txt color={theme.danger}>{t('academy.youreBannedFromThisGroupHandle')}</Txt>;
  }
  // The card already shows a pill for this status, and leaving out the button prevents a second
  // request.
  if (status === 'pending') return null;
  // Members and staff get past this check; other users can't ask to join a private group from
  // here.
  if (visibility === 'private' && !isMember && !isTeaching) {
    return <Txt dim={2}>{t('academy.youNeedAnInvitationFromTheAcademyHandle')}</Txt>;
  }
  // Membership is tested first, so a member of a public group is offered the chat and not another
  // join. A non-member sees the join text for 'public' and the request text for other
  // visibilities.
  const action = isMember
    ? t('academy.openChatHandle')
    : t(visibility === 'public' ? 'explore.joinExplore' : 'academy.requestToJoinHandle');
  return (
    <Button
      small
      kind={isMember ? 'secondary' : 'primary'}
      title={action}
      accessibilityHint={title}
      loading={isJoining}
      onPress={onJoin}
    />
  );
}

const styles = StyleSheet.create({
  card: { gap: 10, padding: 14, borderRadius: radius.l },
  top: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, minWidth: 0 },
  state: { flexDirection: 'row' },
});
