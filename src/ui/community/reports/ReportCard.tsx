/*
 * Draws one report as a card: its reason, time, subject, quoted preview and the reporter's note,
 * with buttons below. The card keeps no state of its own. It reads the report's status to choose
 * its look and the last button's text, and hands the wanted status to `onResolve`, so it changes
 * when its parent passes a changed report. The other buttons open the reported message or the
 * member's profile.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { clock, dayLabel, inOnePiece, joinFacts } from '@/i18n/format';
import { localizeDisplayName, reportReasonLabel } from '@/i18n/server';
import { openChatScreen } from '@/lib/navigation';
import type { TeamReportRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { openScreen } from '../../common/open-screen';
import { Button, columns, legible, Pill, settledCard, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

interface ReportCardProps {
  chatId: string;
  report: TeamReportRecord;
  isChanging: boolean;
  /**
   * Takes the status to set, not the present one: an open report calls it with true, a resolved
   * one with false.
   */
  onResolve: (done: boolean) => void;
}

/**
 * A message names its sender, or uses a general word if the name is missing or empty. Other kinds
 * get a fixed text without a name.
 */
const subjectOf = ({ target_kind, target_name }: TeamReportRecord): string =>
  target_kind === 'message'
    ? t('chat.reports.messageFromId', {
        arg1: target_name ? localizeDisplayName(target_name) : t('explore.memberExplore'),
      })
    : t('chat.reports.memberReportId');

export function ReportCard({ chatId, report, isChanging, onResolve }: ReportCardProps) {
  const theme = useTheme();
  // `seq` is checked by type and not by truth below, so a message numbered 0 still gets its
  // button. The profile button needs an id that `canOpenUserProfile` accepts.
  const { target_kind: kind, target_id: target, seq, preview, comment } = report;
  // Any other status, also a missing one, counts as open.
  const isDone = report.admin_status === 'done';
  // The card's heading, and also `about` on its buttons, whose titles are the same from card to
  // card.
  const subject = subjectOf(report);
  return (
    <View style={[columns.text, styles.place]}>
      <View style={[styles.card, isDone ? settledCard(theme) : { backgroundColor: theme.surface }]}>
        <View style={styles.content}>
          <View style={styles.row}>
            {!!report.reason && (
              <Pill
                text={reportReasonLabel(report.reason)}
                color={legible(theme.danger, theme.surface2)}
                bg={theme.surface2}
              />
            )}
            {isDone && <Pill text={t('chat.reports.resolvedId')} />}
            <Txt size={12.5} dim={3} style={styles.time}>
              {joinFacts([dayLabel(report.created_at), clock(report.created_at)])}
            </Txt>
          </View>
          <Txt w="bold">{subject}</Txt>
          {preview ? (
            <View
              style={[
                styles.quote,
                { backgroundColor: theme.surface2, borderStartColor: theme.danger },
              ]}
            >
              <Txt size={14} numberOfLines={5} textFlow="content">
                {preview}
              </Txt>
            </View>
          ) : null}
          {comment ? (
            <Txt dim={2}>{`${t('admin.reportersNoteReports')} ${inOnePiece(comment)}`}</Txt>
          ) : null}
        </View>
        <View style={styles.row}>
          {kind === 'message' && typeof seq === 'number' && (
            <Button
              small
              kind="secondary"
              title={t('chat.reports.openMessageId')}
              about={subject}
              onPress={() => openChatScreen(chatId, seq)}
            />
          )}
          {kind === 'user' && target && canOpenUserProfile({ id: target }) && (
            <Button
              small
              kind="secondary"
              title={t('chat.reports.memberProfileId')}
              about={subject}
              onPress={() => openScreen('user', target, { chatId })}
            />
          )}
          <Button
            small
            kind={isDone ? 'ghost' : 'primary'}
            loading={isChanging}
            about={subject}
            title={t(isDone ? 'chat.reports.reopenReportId' : 'chat.reports.resolvedId')}
            onPress={() => onResolve(!isDone)}
            style={styles.last}
          />
        </View>
      </View>
    </View>
  );
}

/**
 * `row` wraps, and the automatic start margins of `time` and `last` push them to the far end of
 * their rows, also in right-to-left layouts.
 */
const styles = StyleSheet.create({
  place: { paddingHorizontal: 12, paddingBottom: 12 },
  card: { borderRadius: radius.l, padding: 14, gap: 12 },
  content: { gap: 8 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  time: { marginStart: 'auto' },
  quote: { borderRadius: radius.s, borderStartWidth: 3, paddingHorizontal: 10, paddingVertical: 6 },
  last: { marginStart: 'auto' },
});
