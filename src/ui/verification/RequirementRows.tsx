/*
 * Lists what a community asks of those who want to join, one row for each rule, with a check mark
 * and a pill on the rules already met. A row leads to the verification of its platform only where
 * that can help.
 */
import { t, type TextKey } from '@/i18n';
import { LRM } from '@/i18n/text';
import { verificationProviderCopy, verificationProviderName } from '@/i18n/verification';
import type { Requirements } from '@/lib/discovery';
import type { JoinRuleRecord, VerifyProviderRecord } from '@/lib/records';
import { Pill, Row, Section } from '../kit';
import { compactNumber } from './compact-number';

interface RequirementRowsProps extends Requirements {
  /** The platforms on which accounts can be verified now. */
  platforms: readonly VerifyProviderRecord[];
  onPlatform: (id: string) => void;
}

function titleOf({ match, rules }: Requirements): TextKey {
  // With a single rule, "any" and "all" mean the same, so the title mentions neither.
  if (rules.length === 1) return 'verify.requirementForJoiningTheCommunityIndex';
  return match === 'any'
    ? 'verify.meetAnyOneRequirementToJoinTheIndex'
    : 'verify.meetAllRequirementsToJoinTheCommunityIndex';
}

function askedOf({ provider_id, min_metric, current, metric_label }: JoinRuleRecord): string {
  // Without a minimum above 0, having a verified account is enough and no number is shown.
  if (min_metric <= 0) return t('verify.verifiedAccountIndex');
  // A minimum of 1500 is given as "1.5K". The user's own number follows unless it is null or
  // undefined; a 0 is still shown.
  return t('verify.atLeastIndex', {
    LRM,
    arg2: compactNumber(min_metric),
    metric_label: verificationProviderCopy(provider_id, 'metric_label', metric_label),
    arg4: current == null ? '' : t('verify.youHaveIndex', { LRM, arg2: compactNumber(current) }),
  });
}

/** A community's requirements for joining, and which of them the user meets. */
export function RequirementRows({ match, rules, platforms, onPlatform }: RequirementRowsProps) {
  return (
    <Section title={t(titleOf({ match, rules }))}>
      {rules.map((rule) => {
        const { provider_id: id, name, met } = rule;
        // A rule that is met needs no action, and a platform that isn't offered now has no
        // verification to open. In both cases the row can't be pressed.
        const leads = !met && platforms.some((platform) => platform.id === id);
        return (
          <Row
            key={id}
            icon={met ? 'check' : 'lock'}
            title={verificationProviderName(id, name)}
            sub={askedOf(rule)}
            right={met ? <Pill text={t('verify.requirementMetIndex')} /> : undefined}
            onPress={leads ? () => onPlatform(id) : undefined}
          />
        );
      })}
    </Section>
  );
}
