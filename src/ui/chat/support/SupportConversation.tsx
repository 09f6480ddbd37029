/*
 * Shows one of two forms of a support chat's state, chosen by comparing the support record with
 * the screen's clock. An open chat gets a bar with the time left, and a closed one gets a panel
 * with a way to continue. The role decides the wording and the action: a coach's changes go to
 * `onChange`, while the other side goes straight to a new request. Rights come from the parent
 * group in the store, not from this chat.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { openStudentRequest } from '@/lib/private-requests/preview';
import { isSupportClosed } from '@/lib/private-requests/rules';
import type { SupportRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { Button, Icon, legible, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { isRenewable, isStillEntitled, type SupportChange, timeLeft } from './support-rules';

interface SupportConversationProps {
  chatId: string;
  support: SupportRecord;
  /** The screen's clock. */
  now: number;
  /**
   * Only the closed form uses it, with 16 points added, because that panel takes the composer's
   * place at the bottom.
   */
  bottomInset: number;
  /** Asks the coach for confirmation. */
  onChange: (change: SupportChange) => void;
}

/**
 * Says how long a private chat with a group's team stays open. Once it is closed, this replaces the
 * composer and offers the next step.
 */
export function SupportConversation(props: SupportConversationProps) {
  const { chatId, support, now, bottomInset, onChange } = props;
  const theme = useTheme();
  const { role, parent } = support;
  const isCoach = role === 'coach';
  // A parent group that isn't in the store counts as entitled, so the close button isn't withheld
  // just because the group is unknown.
  const isEntitled = useStore(({ chats }) => isStillEntitled(role, chats[parent.id]));
  // Stricter than `isEntitled`: the group must not have `private_chat` turned off either. A coach
  // of such a group can still close an open chat but can't reopen a closed one.
  const canRenew = useStore(({ chats }) => isRenewable(role, chats[parent.id]));

  if (isSupportClosed(support, now)) {
    return (
      <View
        style={[styles.closed, { backgroundColor: theme.surface, paddingBottom: bottomInset + 16 }]}
      >
        <View style={styles.line}>
          <Icon name="lock" size={20} color={theme.ink2} />
          <Txt dim={2} accessibilityLiveRegion="polite">
            {t('private.supportClosed')}
          </Txt>
        </View>
        {canRenew && isCoach && (
          <Button
            small
            kind="secondary"
            title={t('private.supportReopen')}
            onPress={() => onChange('reopen')}
          />
        )}
        {canRenew && !isCoach && (
          <Button
            small
            kind="secondary"
            title={t('private.supportNewRequest')}
            onPress={() => openStudentRequest(parent.id, null, chatId)}
          />
        )}
      </View>
    );
  }

  const left = support.closes_at - now;
  // Without this return, NaN would fail the comparison in `timeLeft` and become the number of
  // minutes shown.
  if (Number.isNaN(left)) return null; // the server hasn't said when it closes
  // 90 minutes left gives 2 hours, exactly 60 minutes gives 60 minutes, and 20 seconds gives 1
  // minute.
  const time = timeLeft(left);
  return (
    <View style={[styles.open, { backgroundColor: theme.accentSoft }]}>
      <Icon name="clock" size={20} color={theme.accent} />
      <Txt size={13.5} style={styles.text}>
        {t(isCoach ? 'private.supportClosesInCoach' : 'private.supportClosesIn', { time })}
      </Txt>
      {isCoach && isEntitled && (
        <Press
          accessibilityLabel={t('private.supportClose')}
          onPress={() => onChange('close')}
          style={styles.close}
        >
          <Txt w="bold" size={13.5} color={legible(theme.accent, theme.accentSoft)}>
            {t('private.supportCloseShort')}
          </Txt>
        </Press>
      )}
    </View>
  );
}

/**
 * `text` takes the free width of the open bar, which keeps the close button at its end.
 */
const styles = StyleSheet.create({
  open: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: 8,
    borderRadius: 14,
    paddingStart: 12,
  },
  text: { flex: 1, paddingVertical: 6, paddingEnd: 12 },
  close: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 14 },
  closed: { alignItems: 'center', gap: 10, paddingTop: 14, paddingHorizontal: 16 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
