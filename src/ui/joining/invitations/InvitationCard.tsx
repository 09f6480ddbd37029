/*
 * Presents one invitation with its community, the inviter if known, and two buttons for accepting
 * or declining. The parent sends the answer and reports progress through isBusy, while the card
 * remembers which button was pressed so that the right one shows the progress.
 */
import { useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { direction, t } from '@/i18n';
import { unprefixedGroupTitle } from '@/i18n/community';
import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import type { InvitationRecord } from '@/lib/records';
import { Avatar, Button, ButtonPair, FocusArea, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

interface InvitationCardProps {
  invitation: InvitationRecord;
  /** The answer is being sent. */
  isBusy: boolean;
  onAnswer: (accept: boolean) => void;
}

export function InvitationCard({ invitation, isBusy, onAnswer }: InvitationCardProps) {
  const theme = useTheme();
  // Links the focus area to the head of the card by id, so that the group is described by the
  // community and the inviter.
  const words = useId();
  // Undefined until the first press, which matches neither button. It isn't reset after a failure,
  // but has no effect then, because isBusy is false again.
  const [accepted, setAccepted] = useState<boolean>();
  const { chat, by } = invitation;
  const title = unprefixedGroupTitle(chat.title, chat.brand);
  const answer = (accept: boolean) => {
    setAccepted(accept);
    onAnswer(accept);
  };
  // Builds the props that both buttons share. After a press on decline, accepted is false: while
  // isBusy holds, both buttons are disabled, but only the one built with false shows loading. The
  // title is passed as well, since each card in a list has the same two button labels.
  const button = (accept: boolean) => ({
    about: title,
    loading: isBusy && accepted === accept,
    disabled: isBusy,
    onPress: () => answer(accept),
    style: styles.button,
  });
  return (
    <FocusArea about={words} style={[styles.card, { backgroundColor: theme.surface }]}>
      <View id={words} style={styles.head}>
        <Avatar uri={chat.avatar} name={title} seed={chat.id} size={52} />
        <View style={styles.texts}>
          <Txt w="bold" size={16} accessibilityRole="header">
            {title}
          </Txt>
          {chat.brand && (
            <Txt size={13} dim={3}>
              {chat.brand.name}
            </Txt>
          )}
          {!!(by.name || by.username) && (
            <Txt size={13.5} dim={2} style={styles.sentence}>
              {t('invites.invitedYouToJoinInvites', {
                arg1: by.name ? localizeDisplayName(by.name) : isolateLtr(`@${by.username}`),
              })}
            </Txt>
          )}
        </View>
      </View>
      <ButtonPair>
        <Button title={t('explore.joinExplore')} {...button(true)} />
        <Button kind="secondary" title={t('invites.noThanksInvites')} {...button(false)} />
      </ButtonPair>
    </FocusArea>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.l, padding: 14, gap: 12 },
  head: { flexDirection: 'row', gap: 12 },
  texts: { flex: 1, minWidth: 0, gap: 1 },
  sentence: { writingDirection: direction },
  button: { flexGrow: 1, flexBasis: 0 },
});
