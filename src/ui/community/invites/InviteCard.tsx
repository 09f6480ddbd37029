/*
 * Draws one invite link: its name and address with the menu, its state and usage, and buttons to
 * copy and share it. The words come from `invite-words`, and the card keeps no state. Copying and
 * sharing happen right here, while the menu is left to the parent through `onMenu`.
 */
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { InviteRecord } from '@/lib/records';
import { copyLink, shareLink } from '@/lib/share/links';
import { Button, Pill, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { MoreButton } from '../MoreButton';
import { inviteEnd, inviteName, inviteSummary } from './invite-words';

interface InviteCardProps {
  invite: InviteRecord;
  /** When the links were loaded. */
  loadedAt: number;
  /** It is being revoked. */
  isBusy: boolean;
  /**
   * Gets the event of the press along with the invite, so the parent knows which link and which
   * press the menu belongs to.
   */
  onMenu: (invite: InviteRecord, event: GestureResponderEvent) => void;
}

/** An invite link with its usage and its menu. */
export function InviteCard({ invite, loadedAt, isBusy, onMenu }: InviteCardProps) {
  const theme = useTheme();
  const { id, url } = invite;
  // Shown as the title and also handed to the menu button and both buttons below, whose own titles
  // are the same on every card.
  const name = inviteName(invite);
  // Null means that there is no end to tell, and the pill is left out. The summary beside it is
  // shown in both cases.
  const end = inviteEnd(invite.state);
  return (
    <View style={[styles.card, { backgroundColor: theme.surface, borderColor: theme.line }]}>
      <View style={styles.head}>
        <View style={styles.texts}>
          <Txt w="bold" size={16} numberOfLines={2} style={styles.line}>
            {name}
          </Txt>
          <Txt size={13.5} color={theme.accent} numberOfLines={1} selectable style={styles.line}>
            {url}
          </Txt>
        </View>
        <MoreButton
          of={id}
          name={name}
          isBusy={isBusy}
          onPress={(event) => onMenu(invite, event)}
        />
      </View>
      <View style={styles.state}>
        {end !== null && <Pill text={end} color={theme.ink2} bg={theme.surface2} />}
        <Txt size={13} dim={2} style={styles.line}>
          {inviteSummary(invite, loadedAt)}
        </Txt>
      </View>
      <View style={styles.actions}>
        <Button
          small
          kind="secondary"
          icon="copy"
          title={t('chatErgonomics.copy')}
          about={name}
          onPress={() => void copyLink(url)}
          style={styles.action}
        />
        <Button
          small
          kind="secondary"
          icon="share"
          title={t('chat.shareId')}
          about={name}
          onPress={() => void shareLink(url)}
          style={styles.action}
        />
      </View>
    </View>
  );
}

/**
 * The card has less padding at its end than at its start, 8 against 16, so the menu button sits
 * nearer to the edge. The row of buttons adds 8 of its own and so ends 16 from the edge, like the
 * start. `minWidth: 0` lets a long address be cut instead of pushing the menu button out.
 */
const styles = StyleSheet.create({
  card: {
    gap: 8,
    marginHorizontal: 16,
    marginTop: 12,
    paddingStart: 16,
    paddingEnd: 8,
    paddingVertical: 12,
    borderRadius: 14,
    borderWidth: StyleSheet.hairlineWidth,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  texts: { flex: 1, minWidth: 0 },
  line: { paddingHorizontal: 0 },
  state: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
  actions: { flexDirection: 'row', gap: 8, paddingEnd: 8 },
  action: { flex: 1, minHeight: 44 },
});
