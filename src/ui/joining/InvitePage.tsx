/*
 * Shows the community behind an invite link and lets the user join it. InvitePage draws the head
 * and the description; WayIn below them shows the outcome of an attempt, the join button or the
 * reason why the link is closed. Joining redeems the token and hands the answer to followJoin, and
 * an outcome left over from that replaces the button. After a refusal the owner is asked to load
 * the invite again.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { unprefixedGroupTitle } from '@/i18n/community';
import { joinFacts, people } from '@/i18n/format';
import { isRefusal } from '@/lib/api-error';
import { followJoin, type Unsettled } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import type { InvitePageAnswer, InviteState } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Announced, Avatar, Button, columns, RiseIn, SafeScrollView, Txt, useChange } from '../kit';
import { useTheme } from '../kit/look/theme';
import { redeem } from './invite';

interface InvitePageProps {
  token: string;
  invite: InvitePageAnswer;
  /** Loads the invite again, since it has changed. */
  lookAgain: () => void;
}

/** The community of an invite link, with the button to join it. */
export function InvitePage(props: InvitePageProps) {
  const { chat } = props.invite;
  const title = unprefixedGroupTitle(chat.title, chat.brand);
  const kind = t(chat.format === 'channel' ? 'welcome.channelWelcome' : 'profile.groupProfile');
  return (
    <SafeScrollView contentContainerStyle={[columns.panel, styles.page]}>
      <RiseIn style={styles.head}>
        <Avatar name={title} seed={chat.id} size={96} />
        <Txt w="bold" size={22} center accessibilityRole="header" style={styles.text}>
          {title}
        </Txt>
        <Txt dim={2} center>
          {joinFacts([kind, people(chat.member_count)])}
        </Txt>
      </RiseIn>
      <RiseIn style={styles.rest}>
        {chat.about ? (
          <Txt dim={2} center textFlow="content">
            {chat.about}
          </Txt>
        ) : null}
        <WayIn {...props} />
      </RiseIn>
    </SafeScrollView>
  );
}

/**
 * Partial, because a state without a text here, other than active, shows nothing below the
 * description.
 */
const CLOSED: Partial<Record<InviteState, TextKey>> = {
  expired: 'i.thisLinkHasExpired',
  full: 'i.thisLinkHasReachedItsUsageLimitToken',
  revoked: 'i.thisLinkWasRevokedToken',
};

/** The message if no chat has opened. */
const outcomeText = ({ kind }: Unsettled): TextKey => {
  // Kinds other than these two, including pending and other, count as a request that was sent.
  if (kind === 'banned') return 'academy.youreBannedFromThisGroupHandle';
  if (kind === 'needs_access') return 'joinform.thisCommunityIsForSubscribersOnlyId';
  return 'i.yourRequestWasSentToTheAdminsToken';
};

/**
 * The outcome is checked before the state, so it stays on screen even if the invite is loaded
 * again and is still active.
 */
function WayIn({ token, invite: { chat, state, needs_approval }, lookAgain }: InvitePageProps) {
  const theme = useTheme();
  const [isJoining, change] = useChange();
  const [outcome, setOutcome] = useState<Unsettled>();

  const join = () =>
    change(
      async (stays) => {
        const found = await redeem(token);
        // The stays callback is passed on so that followJoin can tell whether the user is still
        // here after its waits.
        if (found.kind !== 'join_form') return followJoin(chat.id, found, 'page', stays);
        // The form would send a request without the link.
        throw found.refusal;
      },
      {
        done: (left) => {
          // With nothing left over there is no message to show, and the button stays as it is.
          if (left) setOutcome(left);
        },
        failed: (error, stays) => {
          // The toast is only for a user who is still here. The reload doesn't depend on that: a
          // refusal can mean that the link has meanwhile expired or filled up, and the new state
          // then replaces the button with the reason.
          if (stays()) toast(errText(error), 'err');
          if (isRefusal(error)) lookAgain();
        },
      },
    );

  if (outcome) {
    // Waiting for approval is drawn in the accent colour, a ban or missing access in the danger
    // colour.
    const isWaiting = outcome.kind === 'pending' || outcome.kind === 'other';
    return (
      <Announced w="bold" center color={isWaiting ? theme.accent : theme.danger}>
        {t(outcomeText(outcome))}
      </Announced>
    );
  }
  if (state === 'active') {
    return (
      <Button
        title={t(needs_approval ? 'academy.requestToJoinHandle' : 'explore.joinExplore')}
        loading={isJoining}
        onPress={() => void join()}
      />
    );
  }
  const closed = CLOSED[state];
  return closed ? (
    <Txt w="bold" center color={theme.danger}>
      {t(closed)}
    </Txt>
  ) : null;
}

const styles = StyleSheet.create({
  page: { gap: 16, paddingHorizontal: 16, paddingTop: 24 },
  head: { alignItems: 'center', gap: 6 },
  text: { maxWidth: '100%' },
  rest: { gap: 16 },
});
