/*
 * Collects a reason, optional details and, where a community's team is the receiver, a switch that
 * also informs the platform. The helpers in `report-body` decide from the target and the form who
 * receives the report, and the hint, the switch, the request and the thanks all follow from them.
 * On submit, `reportBody` builds the body, `useReporting` adds an id and the call runs through
 * `useChange`.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { router } from '@/lib/navigation';
import type { Calls } from '@/lib/records';
import { toast } from '@/lib/toast';
import { randomUUID } from '@/platform/uuid';
import { DeadLink } from '../common/DeadLink';
import {
  Button,
  Header,
  Hint,
  Input,
  Row,
  SafeKeyboardScrollView,
  Screen,
  Section,
  Switch,
  useChange,
} from '../kit';
import { ReasonChoice } from './ReasonChoice';
import {
  isForPlatform,
  isForTeam,
  isNamed,
  reportBody,
  type ReportForm,
  type ReportTarget,
} from './report-body';

/**
 * Indexed by the target's kind, so a new kind needs a title here. `as const` keeps the values as
 * exact text keys for `t`.
 */
const TITLES = {
  message: 'report.reportAMessageReport',
  user: 'report.reportAUserReport',
  chat: 'report.reportAGroupReport',
} as const;

const LONGEST_DETAILS = 500;

/** Who will read the report. */
function readers(target: ReportTarget, form: ReportForm): string {
  // Comes first because `isForTeam` is false for this reason too, and the general platform text
  // would be shown.
  if (form.reason === 'child_safety') return t('report.thisReportIsSentDirectlyToTheReport');
  return isForTeam(target, form)
    ? t('report.communityAdminsReceiveTheReportYourIdentityReport')
    : t('report.theKelvorTeamReceivesTheReportYourReport');
}

/** Sends a report. A retry of the same report keeps its id, so that it counts once. */
function useReporting() {
  // Kept in a ref, so the ids outlast renders but not the screen.
  const ids = useRef(new Map<string, string>());
  return (body: Omit<Calls['POST /reports']['body'], 'id'>) => {
    // The text of the body is the key. Sending the same form again finds the old id, while a
    // changed reason or detail gets a new one.
    const text = JSON.stringify(body);
    const id = ids.current.get(text) ?? randomUUID();
    ids.current.set(text, id);
    return carryOut('POST /reports', { body: { ...body, id } });
  };
}

/** Reports a message, a user or a community. */
export function Report(target: ReportTarget) {
  const [form, setForm] = useState<ReportForm>({
    reason: 'spam',
    details: '',
    tellsPlatform: false,
  });
  const edit = (change: Partial<ReportForm>) => setForm((now) => ({ ...now, ...change }));
  const report = useReporting();
  const [isSending, change] = useChange();

  const submit = () => {
    // True also when both receive it. For a user reported as spam from a chat, the switch turned
    // on gives the platform's thanks, and turned off the community's.
    const isPlatforms = isForPlatform(target, form);
    void change(() => report(reportBody(target, form)), {
      done: (_, stays) =>
        router.run((bound) => {
          toast(
            t(
              isPlatforms
                ? 'report.weReceivedYourReportThankYouWellReport'
                : 'report.yourReportWasSentToTheCommunityReport',
            ),
          );
          // A screen opened straight from a link may have nothing behind it.
          if (bound.canGoBack()) bound.back();
        }, stays),
    });
  };

  // Stands after the hooks, which React needs in the same order on every render. A message target
  // of "0" or one without a chat ends here and never reaches the form.
  if (!isNamed(target)) {
    return (
      <Screen>
        <Header title={t(TITLES[target.kind])} />
        <DeadLink title={t('i.invalidLinkToken')} />
      </Screen>
    );
  }
  return (
    <Screen>
      <Header title={t(TITLES[target.kind])} />
      <SafeKeyboardScrollView>
        <ReasonChoice
          title={t('report.reasonReport')}
          reason={form.reason}
          onChoose={(reason) => edit({ reason })}
        />
        <View style={styles.part}>
          <Input
            multiline
            submitBehavior="blurAndSubmit"
            maxLength={LONGEST_DETAILS}
            placeholder={t('report.detailsOptionalReport')}
            value={form.details}
            onChangeText={(details) => edit({ details })}
            style={styles.details}
          />
        </View>
        {isForTeam(target, form) && (
          <Section>
            <Row
              title={t('report.alsoSendToTheKelvorTeamReport')}
              sub={t('report.ifTheViolationIsSeriousOrTheReport')}
              right={
                <Switch
                  value={form.tellsPlatform}
                  onValueChange={(tellsPlatform) => edit({ tellsPlatform })}
                />
              }
            />
          </Section>
        )}
        <Hint>{readers(target, form)}</Hint>
        <View style={styles.part}>
          <Button
            kind="danger"
            title={t('report.submitReportReport')}
            loading={isSending}
            onPress={submit}
          />
        </View>
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  part: { paddingHorizontal: 16, paddingTop: 16 },
  details: { minHeight: 96, textAlignVertical: 'top' },
});
