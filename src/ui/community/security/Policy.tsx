/*
 * Shows the community's protection rules as switches and saves each change at once. The user's
 * rights decide which switches there are. No copy of the rules is kept here: `save` sends a change
 * through the supervision, and what is shown depends on the `policy` passed in.
 */
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { useDeviceControl } from '@/lib/features';
import type { ProtectionPolicyRecord } from '@/lib/records';
import { Row, SafeScrollView, Section, Steps, Switch } from '../../kit';
import { CAPTURE_ACTIONS, captureActionName } from './events';
import type { Supervision } from './use-supervision';

/**
 * Each name is both a field of the policy and the end of a text key: 'mobile_video' leads to
 * 'security.mobile_video'. A new entry needs both.
 */
const PLATFORM_SWITCHES = [
  'mobile_access',
  'mobile_video',
  'desktop_access',
  'desktop_video',
  'protect_download',
] as const;

interface PolicyProps {
  id: string;
  /**
   * Fields may be missing. Their switches are off, because only `true` counts as on.
   */
  policy: Partial<ProtectionPolicyRecord>;
  supervision: Pick<Supervision<unknown>, 'isBusy' | 'change'>;
}

/** The community's rules for devices and screen recording. */
export function Policy({ id, policy, supervision }: PolicyProps) {
  const mayRulePlatforms = useDeviceControl('platforms');
  const mayRuleCapture = useDeviceControl('capture');
  const { isBusy, change } = supervision;
  // Sends just the changed field, such as `mobile_video: true`, so the request doesn't mention the
  // other rules.
  const save = (field: Partial<ProtectionPolicyRecord>) =>
    change(() => carryOut('PATCH /chats/:id/protection', { id, body: field }));
  const switches = [
    ...(mayRulePlatforms ? PLATFORM_SWITCHES : []),
    ...(mayRuleCapture ? (['protect_capture'] as const) : []),
  ];
  // The choice of what follows a capture appears only while `protect_capture` is on.
  return (
    <SafeScrollView>
      <Section title={t('security.policy')}>
        {switches.map((field) => (
          <Row
            key={field}
            title={t(`security.${field}`)}
            right={
              <Switch
                value={policy[field] === true}
                disabled={isBusy}
                onValueChange={(isOn) => save({ [field]: isOn })}
              />
            }
          />
        ))}
      </Section>
      {mayRuleCapture && policy.protect_capture && (
        <Section title={t('security.captureAction')}>
          <Steps
            actsAtOnce
            values={CAPTURE_ACTIONS}
            value={policy.capture_action}
            disabled={isBusy}
            onChange={(capture_action) => save({ capture_action })}
            accessibilityLabel={t('security.captureAction')}
            label={captureActionName}
          />
        </Section>
      )}
    </SafeScrollView>
  );
}
