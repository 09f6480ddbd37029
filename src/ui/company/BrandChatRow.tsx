/*
 * Shows one chat of a company as a row with two separate targets. Pressing the main part opens the
 * chat for a member and the group's screen for others, while the button at the end reports to the
 * parent through `onEnter`, which does the joining. Membership and the record's status together
 * decide between that button and a plain text for a pending or banned user.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, joinFacts, people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import { openChatScreen } from '@/lib/navigation';
import type { BrandChatRecord, BrandReference } from '@/lib/records';
import { openScreen } from '../common/open-screen';
import { useIsMember } from '../explore/use-is-member';
import { Avatar, Button, CutText, FocusArea, Press, Txt } from '../kit';

interface BrandChatRowProps {
  chat: BrandChatRecord;
  /** The company whose page it is. */
  company: BrandReference;
  /** `isJoining`: the user is joining this chat. `isWaiting`: they are joining one of the list. */
  isJoining: boolean;
  /**
   * Also true for the row that is joining, so its button is both loading and disabled.
   */
  isWaiting: boolean;
  /**
   * Gets whether the user was already a member when pressing, so the parent can tell opening from
   * joining.
   */
  onEnter: (joined: boolean) => void;
}

/** One of a company's groups or channels. */
export function BrandChatRow(props: BrandChatRowProps) {
  const { chat, company, isJoining, isWaiting, onEnter } = props;
  const { id, avatar, format, visibility, status, member_count: count } = chat;
  // The ban is checked outside the hook, so that it wins even if the hook reports the user as a
  // member.
  const isMember = useIsMember({ id, joined: status === 'member' }) && status !== 'banned';
  // The chat's own company comes first; that of the page only fills in when the record names none.
  const title = chatTitle({ ...chat, brand: chat.brand ?? company });
  const kind = t(format === 'channel' ? 'welcome.channelWelcome' : 'profile.groupProfile');
  // `!= null` keeps a count of 0 in the facts and leaves out just a missing one.
  const facts = joinFacts([kind, count != null && people(count, format)]);
  // Membership outweighs a status that still says 'pending': the row then offers to open the chat.
  // Any text here takes the place of the button, though a pending user can still press the row
  // itself.
  const state = isMember ? null : stateOf(status);
  const action = t(
    isMember
      ? 'explore.openExplore'
      : visibility === 'request'
        ? 'brand.request'
        : 'explore.joinExplore',
  );
  return (
    <FocusArea style={styles.row}>
      <Press
        id={`company-chat-${id}`}
        haptic={false}
        dim={false}
        disabled={status === 'banned'}
        accessibilityLabel={commaList([title, facts, state])}
        onPress={() => (isMember ? openChatScreen(id) : openScreen('group', id))}
        style={styles.chat}
      >
        <Avatar uri={avatar} name={title} seed={id} size={40} />
        <View style={styles.texts}>
          <CutText lines={2} w="bold">
            {title}
          </CutText>
          <Txt size={13} dim={2}>
            {facts}
          </Txt>
        </View>
      </Press>
      {state ? (
        <Txt aria-hidden size={13} dim={2} center style={styles.state}>
          {state}
        </Txt>
      ) : (
        <Button
          small
          kind={isMember ? 'secondary' : 'primary'}
          title={action}
          accessibilityLabel={commaList([action, title])}
          loading={isJoining}
          disabled={isWaiting}
          onPress={() => onEnter(isMember)}
          style={styles.action}
        />
      )}
    </FocusArea>
  );
}

function stateOf(status?: string): string | null {
  if (status === 'pending') return t('brand.pending');
  return status === 'banned' ? t('brand.banned') : null;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingEnd: 16 },
  chat: {
    flex: 1,
    minWidth: 0,
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingStart: 16,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
  state: { maxWidth: '30%' },
  action: { maxWidth: '40%' },
});
