/*
 * Shows one subscriber with a mark for selection, the name, the state of the subscription and a
 * short plan label. Whether the row can be pressed depends on `onToggle` alone; the selection
 * itself belongs to the parent.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dayLabel } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import type { PaidSubscriberRecord } from '@/lib/records';
import { Icon, Pill, Press, Txt, underWhite } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { isPlanKind, PLAN_TEXTS } from './plans';

function statusOf({ plan, renews, ends_at: endsAt }: PaidSubscriberRecord): string {
  // Comes first because a single payment gives lasting access, whatever the end date or renewal
  // flag says.
  if (plan === 'once') return t('chat.paid.lifetimeAccessId');
  // A missing end and an end of 0 are treated alike. Both get a text without a date, since 0 would
  // otherwise be shown as a day.
  const isOpen = (endsAt ?? 0) === 0;
  if (isOpen) return t(renews ? 'chat.paid.renews' : 'chat.paid.endsWithoutRenewal');
  const arg1 = dayLabel(endsAt);
  return t(renews ? 'chat.paid.renewsId' : 'chat.paid.endsWithoutRenewalId', { arg1 });
}

interface SubscriberRowProps {
  subscriber: PaidSubscriberRecord;
  isChosen: boolean;
  /** Missing if the subscriber can't be chosen. */
  onToggle?: () => void;
}

export function SubscriberRow({ subscriber, isChosen, onToggle }: SubscriberRowProps) {
  const theme = useTheme();
  const fill = underWhite(theme, theme.accent);
  const { name, plan } = subscriber;
  const style = [styles.row, { backgroundColor: theme.surface }];
  // Shared by both kinds of row. Without `onToggle` the mark loses its border but keeps its width,
  // so that the names stay aligned. A plan that `isPlanKind` doesn't know is shown by its raw
  // value.
  const content = (
    <>
      <View
        style={[
          styles.mark,
          onToggle && { borderWidth: 2, borderColor: isChosen ? fill : theme.ink3 },
          isChosen && { backgroundColor: fill },
        ]}
      >
        {isChosen && <Icon name="check" size={14} width={3} color={theme.accentInk} />}
      </View>
      <View style={styles.words}>
        <Txt size={16} numberOfLines={1}>
          {localizeDisplayName(name)}
        </Txt>
        <Txt size={13} dim={3}>
          {statusOf(subscriber)}
        </Txt>
      </View>
      <Pill text={isPlanKind(plan) ? t(PLAN_TEXTS[plan].short) : plan} />
    </>
  );
  // A plain view, so that a row that can't be chosen isn't announced as a checkbox.
  if (!onToggle) return <View style={style}>{content}</View>;
  return (
    <Press
      accessibilityRole="checkbox"
      accessibilityState={{ checked: isChosen }}
      onPress={onToggle}
      style={style}
    >
      {content}
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  mark: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, minWidth: 0 },
});
