/*
 * Edits which platform accounts a community asks of those who join, and how large a count each
 * must have. The form doesn't keep a changed copy of the rules. It keeps the list of edits, which
 * are functions, and applies them to the loaded rules for display and to freshly loaded rules when
 * saving. So what other staff have saved in the meantime survives, except where an edit touches
 * the same setting. Edits must therefore be pure and must work on rules they haven't seen.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { verificationProviderCopy, verificationProviderName } from '@/i18n/verification';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import type { JoinRules, JoinRulesRecord } from '@/lib/records';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { ConsolePage } from '../../common/ConsolePage';
import {
  Button,
  ChipChoice,
  goBack,
  LabelledInput,
  SafeKeyboardScrollView,
  ScreenAwaited,
  Section,
  Txt,
  useFormSaving,
  useLoad,
} from '../../kit';
import { SwitchLine } from '../../kit/choices/SwitchLine';
import { useTheme } from '../../kit/look/theme';

/** The accounts on other platforms that a community requires for joining. */
export const ChatRules = ({ id }: { id: string }) => (
  <ConsolePage title={t('admin.rules.joinRequirementsId')}>
    <LoadedRules id={id} />
  </ConsolePage>
);

/**
 * The providers are needed to draw the form but aren't part of what is saved; `edited` picks out
 * the other three fields for the request.
 */
type HeldRules = JoinRules & Pick<JoinRulesRecord, 'providers'>;

async function loadRules(id: string): Promise<HeldRules> {
  const answer = await ask('GET /chats/:id/rules', { id });
  const { official, match, providers } = answer;
  // A missing least count becomes 0, so the form has a single value for "no minimum". The request
  // sends 0 back as well.
  const rules = answer.rules.map(({ provider_id, min_metric: least }) => ({
    provider_id,
    min_metric: least ?? 0,
  }));
  return { official, match, providers, rules };
}

function LoadedRules({ id }: { id: string }) {
  const { loaded, reload } = useLoad(id, () => loadRules(id), { stays: true });
  return loaded.kind === 'ready' ? (
    <RulesForm id={id} held={loaded.value} />
  ) : (
    <ScreenAwaited loaded={loaded} retry={reload} />
  );
}

/** A change made in the form. It is applied again to rules that others have saved meanwhile. */
type Edit = (rules: JoinRules) => JoinRules;

/**
 * Removes the platform's rule before adding a new one, so applying the edit twice or to rules that
 * already have it never gives two rules for one platform. Switching a platform off and on again
 * resets its count to 0.
 */
const demand =
  (platform: string, isAsked: boolean): Edit =>
  (all) => {
    const others = all.rules.filter((rule) => rule.provider_id !== platform);
    const asked = isAsked ? [{ provider_id: platform, min_metric: 0 }] : [];
    return { ...all, rules: [...others, ...asked] };
  };
/**
 * Changes an existing rule and never adds one. If someone else has removed the requirement before
 * the save, this edit has no effect and doesn't bring it back.
 */
const count =
  (platform: string, least: number): Edit =>
  (all) => ({
    ...all,
    rules: all.rules.map((rule) =>
      rule.provider_id === platform ? { ...rule, min_metric: least } : rule,
    ),
  });

/** Numbers with more digits aren't exact in JavaScript. */
const MOST_DIGITS = 15;

function RulesForm({ id, held }: { id: string; held: HeldRules }) {
  const [edits, setEdits] = useState<readonly Edit[]>([]);
  // Appends in the order of the user's actions, which matters: `demand` followed by `count` gives
  // a rule with that minimum, while the other order ends with 0.
  const edit = (next: Edit) => setEdits((all) => [...all, next]);
  const [isSaving, sendForm] = useFormSaving(edits);
  // Applies the edits one after another. With A at 0, setting A to 50 and then requiring B shows A
  // 50, B 0. If another person has added C before the save, the same edits give A 50, C as it was,
  // B 0.
  const edited = ({ official, match, rules }: JoinRules) =>
    edits.reduce((all, next) => next(all), { official, match, rules });
  const { official, match, rules } = edited(held);

  const save = () =>
    sendForm(
      async () => {
        // The rules are loaded inside the callback, so each run of it applies the edits to the
        // current rules. Loading them once outside would let a repeated run write back an outdated
        // set.
        await insist(async () =>
          ask('PUT /chats/:id/rules', { id, body: edited(await loadRules(id)) }),
        );
        // Isn't awaited: the rules are already saved, so the form can close without waiting for
        // the sync.
        void sync(true);
      },
      () => {
        toast(t('admin.rules.requirementsSaved'));
        goBack();
      },
    );

  // The rows follow the order of `held.providers`, not that of the rules, so a row keeps its place
  // when its requirement is removed and added again.
  return (
    <SafeKeyboardScrollView>
      <Section>
        <SwitchLine
          title={t('admin.rules.officialCommunityId')}
          sub={t('admin.rules.anyoneWhoMeetsTheRequirementsJoinsAutomaticallyId')}
          isOn={official}
          onChange={(isOn) => edit((all) => ({ ...all, official: isOn }))}
        />
      </Section>
      <Section title={t('admin.rules.requirementsToMeetId')}>
        <View style={styles.match}>
          <ChipChoice
            label={t('admin.rules.requirementsToMeetId')}
            options={[
              ['all', t('admin.rules.allRequirementsId')],
              ['any', t('admin.rules.anyOneRequirementId')],
            ]}
            value={match}
            onChange={(next) => edit((all) => ({ ...all, match: next }))}
          />
        </View>
      </Section>
      <Section title={t('admin.rules.requirementsId')}>
        {held.providers.map((platform) => (
          <PlatformRule
            key={platform.id}
            title={verificationProviderName(platform.id, platform.name)}
            platform={platform}
            least={rules.find((rule) => rule.provider_id === platform.id)?.min_metric}
            onChoose={(isOn) => edit(demand(platform.id, isOn))}
            onCount={(least) => edit(count(platform.id, least))}
          />
        ))}
      </Section>
      <Button
        title={t('admin.rules.saveRequirementsId')}
        loading={isSaving}
        onPress={save}
        style={styles.save}
      />
    </SafeKeyboardScrollView>
  );
}

interface PlatformRuleProps {
  title: string;
  platform: JoinRulesRecord['providers'][number];
  /** The least count; 0 for none, undefined if the platform isn't required. */
  least: number | undefined;
  onChoose: (isOn: boolean) => void;
  onCount: (least: number) => void;
}

function PlatformRule({ title, platform, least, onChoose, onCount }: PlatformRuleProps) {
  const theme = useTheme();
  const { id } = platform;
  // An empty label means that the platform has nothing to count, so no field for a minimum is
  // shown.
  const metric_label = platform.metric_label ?? '';
  // A platform that is switched off only gets a warning. Its requirement can still be seen and
  // removed here.
  const isOffered = Boolean(platform.enabled);
  const countLabel = t('admin.rules.minimumCountOptionalId', {
    metric_label: verificationProviderCopy(id, 'metric_label', metric_label),
  });
  // Compares with undefined because 0 is a valid state: the platform is required, with no minimum.
  // A check for truth would show such a requirement as switched off.
  const isChosen = least !== undefined;
  // The count field drops everything but digits, so "1,200" becomes 1200. An emptied field gives
  // 0, and 0 is shown as an empty field, so the user never has to delete a zero before typing.
  return (
    <View>
      <SwitchLine title={title} isOn={isChosen} onChange={onChoose} />
      {!isOffered && (
        <Txt size={13} color={theme.danger} style={styles.below}>
          {t('admin.rules.verificationIsDisabledForThisPlatformId')}
        </Txt>
      )}
      {isChosen && metric_label !== '' && (
        <View style={styles.below}>
          <LabelledInput
            ltr
            label={countLabel}
            keyboardType="number-pad"
            maxLength={MOST_DIGITS}
            value={least > 0 ? String(least) : ''}
            onChangeText={(typed) => onCount(Number(typed.replaceAll(/\D/g, '')))}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  match: { padding: 12 },
  below: { marginHorizontal: 16, marginBottom: 12 },
  save: { margin: 16, marginTop: 24 },
});
