/*
 * Shows one report with its reason, place, sender, text and the reporter's note, and offers the
 * actions that the report allows. It sends nothing itself: a press calls onAct, and running tells
 * it which action is on its way. An attachment is only mentioned, not displayed.
 */
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { inOnePiece } from '@/i18n/format';
import { localizeDisplayName, reportReasonLabel } from '@/i18n/server';
import type { PlatformReportRecord, ReportAction } from '@/lib/records';
import { Button, type ButtonKind, Pill, Txt, underWhite } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';

interface ReportCardProps {
  report: PlatformReportRecord;
  /** The action that is being sent. */
  running: string | null;
  onAct: (action: ReportAction) => void;
}

/**
 * The buttons appear in this order, and the kind gives each its weight.
 */
const ACTIONS: readonly (readonly [ReportAction, TextKey, ButtonKind])[] = [
  ['remove', 'admin.removeContentReports', 'primary'],
  ['suspend', 'admin.suspendAccount', 'secondary'],
  ['dismiss', 'admin.dismissReports', 'ghost'],
];

export function ReportCard({ report, running, onAct }: ReportCardProps) {
  const theme = useTheme();
  const { reason, chat_title, sender_name, text, has_media, comment } = report;
  // Goes to the buttons, whose titles are the same on every card. The chat title steps in if the
  // sender's name is missing or empty.
  const about = sender_name ? localizeDisplayName(sender_name) : chat_title;
  // This reason alone gives the pill the danger colour, so it stands out in a long list.
  const isGrave = reason === 'child_safety';
  // The report says whether removing and suspending are possible. Dismissing always is, so a card
  // has at least one button.
  const isOffered = { remove: report.can_remove, suspend: report.can_suspend, dismiss: true };
  // While an action runs, its button shows as loading and all are disabled, so that a second
  // decision can't be started on the same report.
  return (
    <ConsoleCard
      actions={
        <View style={styles.row}>
          {ACTIONS.filter(([action]) => isOffered[action]).map(([action, title, kind]) => (
            <Button
              key={action}
              small
              kind={kind}
              title={t(title)}
              about={about}
              loading={running === action}
              disabled={running !== null}
              onPress={() => onAct(action)}
            />
          ))}
        </View>
      }
    >
      <View style={styles.row}>
        <Pill
          text={reportReasonLabel(reason)}
          {...(isGrave && { color: '#fff', bg: underWhite(theme, theme.danger) })}
        />
        {chat_title ? (
          <Txt size={13} dim={3} numberOfLines={1} style={styles.place}>
            {chat_title}
          </Txt>
        ) : null}
      </View>
      {sender_name ? <Txt w="bold">{localizeDisplayName(sender_name)}</Txt> : null}
      {text ? (
        <Txt selectable textFlow="content">
          {text}
        </Txt>
      ) : null}
      {Boolean(has_media) && (
        <Txt size={13} dim={3}>
          {t('admin.anAttachmentIsHiddenHereForSafetyReports')}
        </Txt>
      )}
      {comment ? (
        <Txt dim={2}>{`${t('admin.reportersNoteReports')} ${inOnePiece(comment)}`}</Txt>
      ) : null}
    </ConsoleCard>
  );
}

/**
 * The place takes the rest of the row beside the pill, and wraps below it when less than 80 is
 * left.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  place: { flex: 1, minWidth: 80 },
});
