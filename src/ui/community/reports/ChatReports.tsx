/*
 * Loads the reports of one community and shows them as cards that the team can resolve or reopen.
 * `CommunityPage` gets the rule for who may see them, and `Reports` draws the list once it is
 * loaded. A press on a card goes through `resolve`, which sends the new state, changes the loaded
 * list in place and then loads it again.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import type { TeamReportRecord } from '@/lib/records';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Empty,
  LongList,
  RowGuard,
  ScreenAwaited,
  useChanges,
  useLoad,
  useScreenBottomPadding,
} from '../../kit';
import { ReportCard } from './ReportCard';

/** Members' reports to a community's team, without the reporters' names. */
export const ChatReports = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.info.memberReportsId')}
    subtitle={t('chat.reports.theReportersNameIsHiddenId')}
    may={({ canRunTeamTools }) => canRunTeamTools}
  >
    {() => <Reports key={id} id={id} />}
  </CommunityPage>
);

/**
 * Only an estimate for the list's layout; cards vary with their preview, comment and buttons.
 */
const USUAL_CARD = 170;

function Reports({ id }: { id: string }) {
  const paddingBottom = useScreenBottomPadding();
  const { loaded, reload, show } = useLoad(id, async () => {
    const answer = await ask('GET /chats/:id/reports', { id });
    return answer.reports;
  });
  const [changing, change] = useChanges();
  // Hooks must stay above this return, so that they run in the same order on each render.
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;

  const resolve = (report: TeamReportRecord, done: boolean) => {
    const admin_status = done ? 'done' : 'open';
    // Kept under the report's id, so only this card's button shows the loading state.
    void change(
      report.id,
      () => carryOut('POST /chats/:id/reports/:report', { id, report: report.id, body: { done } }),
      {
        done: () => {
          // Shows the new state at once, without waiting for the reload that follows.
          show((all) => all.map((one) => (one.id === report.id ? { ...one, admin_status } : one)));
          reload();
        },
      },
    );
  };
  return (
    <LongList
      data={loaded.value}
      extraData={changing}
      keyExtractor={(report) => report.id}
      renderItem={({ item }) => (
        <RowGuard of={item}>
          <ReportCard
            chatId={id}
            report={item}
            isChanging={changing.has(item.id)}
            onResolve={(done) => resolve(item, done)}
          />
        </RowGuard>
      )}
      estimatedItemSize={USUAL_CARD}
      ListEmptyComponent={
        <Empty
          icon="flag"
          title={t('chat.reports.noReportsId')}
          sub={t('chat.reports.whenAMemberReportsAMessageOrId')}
        />
      }
      contentContainerStyle={{ paddingTop: 12, paddingBottom }}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
