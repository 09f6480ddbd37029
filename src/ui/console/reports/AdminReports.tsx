/*
 * Lists the open reports and carries out what staff decide about them. A card passes the chosen
 * action to act, which sends it through useDecisions, after a confirmation if an account is to be
 * suspended. The running action comes back to the card from the same hook.
 */
import { t, type TextKey } from '@/i18n';
import { inOnePiece, labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import type { PlatformReportRecord, ReportAction } from '@/lib/records';
import { ConsolePage } from '../../common/ConsolePage';
import { showDialog, useLoad } from '../../kit';
import { ConsoleList } from '../ConsoleList';
import { ListHeading } from '../ListHeading';
import { useDecisions } from '../use-decisions';
import { decideReport, loadReports } from './decisions';
import { ReportCard } from './ReportCard';

/** All reports to the platform. */
export const AdminReports = () => (
  <ConsolePage title={t('settings.reportsSettings')}>
    <Reports />
  </ConsolePage>
);

/**
 * As a Record it has to cover each ReportAction, so a new action doesn't compile without its
 * message.
 */
const DONE: Record<ReportAction, TextKey> = {
  remove: 'admin.contentRemoved',
  suspend: 'admin.accountSuspended',
  dismiss: 'admin.reportDismissed',
};

function Reports() {
  const list = useLoad('reports', loadReports, { untilDenied: true });
  const { loaded, reload, show } = list;
  // The first callback takes one report out of the loaded list by its id, without asking the
  // server for the list again.
  const { running, decide } = useDecisions(
    (id) => show((reports) => reports.filter((report) => report.id !== id)),
    reload,
  );
  // Also 0 while loading or after a failure, which hides the heading.
  const count = loaded.kind === 'ready' ? loaded.value.length : 0;

  const act = ({ id, sender_name: name }: PlatformReportRecord, action: ReportAction) => {
    // Kept as a function so that the dialog can call it later. Removing and dismissing call it at
    // once; cancelling a suspension sends nothing.
    const send = () => decide(id, action, t(DONE[action]), () => decideReport(id, action));
    if (action !== 'suspend') return send();
    void showDialog(
      name
        ? labelled(t('admin.suspendAccountReports'), inOnePiece(localizeDisplayName(name)))
        : t('admin.suspendAccountReports'),
      t('admin.theReportedContentWillBeRemovedTheReports'),
      [
        { text: t('admin.chat.cancelId'), style: 'cancel' },
        { text: t('admin.suspendAccount'), style: 'destructive', onPress: send },
      ],
    );
  };

  return (
    <ConsoleList
      list={list}
      keyOf={({ id }) => id}
      none={{ icon: 'flag', title: t('admin.noOpenReportsReports') }}
      header={
        count > 0 ? (
          <ListHeading>{t('admin.openReportsReports', { length: count })}</ListHeading>
        ) : null
      }
      state={running}
    >
      {(report) => (
        <ReportCard
          report={report}
          running={running(report.id)}
          onAct={(action) => act(report, action)}
        />
      )}
    </ConsoleList>
  );
}
