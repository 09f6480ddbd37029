import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { verificationProviderCopy, verificationProviderName } from '@/i18n/verification';
import { ask } from '@/lib/ask';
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
  useChange,
  useLoad,
} from '../../kit';
import { SwitchLine } from '../../kit/choices/SwitchLine';
import { useTheme } from '../../kit/look/theme';

/** Which accounts elsewhere let people into a community. */
export const ChatRules = ({ id }: { id: string }) => (
  <ConsolePage title={t('admin.rules.joinRequirementsId')}>
    <LoadedRules id={id} />
  </ConsolePage>
);

async function loadRules(id: string): Promise<JoinRulesRecord> {
  const answer = await ask('GET /chats/:id/rules', { id });
  const { official, match, providers, rules } = answer;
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

/** The platforms asked for, in the order in which they were chosen, each with the least count as typed. */
type Chosen = readonly (readonly [platform: string, least: string])[];

/** Counts beyond it are no numbers that a computer keeps whole. */
const MOST_DIGITS = 15;

function RulesForm({ id, held }: { id: string; held: JoinRulesRecord }) {
  const [official, setOfficial] = useState(held.official);
  const [match, setMatch] = useState<JoinRules['match']>(held.match);
  const [chosen, setChosen] = useState<Chosen>(() =>
    held.rules.map((rule) => [
      rule.provider_id,
      rule.min_metric > 0 ? String(rule.min_metric) : '',
    ]),
  );
  const [isSaving, change] = useChange();

  const save = () => {
    const rules = chosen.map(([provider_id, least]) => ({
      provider_id,
      min_metric: Number(least),
    }));
    const body: JoinRules = { official, match, rules };
    void change(() => ask('PUT /chats/:id/rules', { id, body }), {
      done: (_, stays) => {
        void sync(true);
        if (!stays()) return;
        toast(t('admin.rules.requirementsSaved'));
        goBack();
      },
    });
  };
  const choose = (platform: string, isOn: boolean) =>
    setChosen((all) =>
      isOn ? [...all, [platform, '']] : all.filter(([other]) => other !== platform),
    );
  const count = (platform: string, typed: string) => {
    const least = typed.replaceAll(/\D/g, '');
    setChosen((all) => all.map((one) => (one[0] === platform ? [platform, least] : one)));
  };

  return (
    <SafeKeyboardScrollView>
      <Section>
        <SwitchLine
          title={t('admin.rules.officialCommunityId')}
          sub={t('admin.rules.anyoneWhoMeetsTheRequirementsJoinsAutomaticallyId')}
          isOn={official}
          onChange={setOfficial}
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
            onChange={setMatch}
          />
        </View>
      </Section>
      <Section title={t('admin.rules.requirementsId')}>
        {held.providers.map((platform) => (
          <PlatformRule
            key={platform.id}
            title={verificationProviderName(platform.id, platform.name)}
            platform={platform}
            least={chosen.find(([one]) => one === platform.id)?.[1]}
            onChoose={(isOn) => choose(platform.id, isOn)}
            onCount={(typed) => count(platform.id, typed)}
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
  /** The least count as typed; undefined while the platform isn't asked for. */
  least: string | undefined;
  onChoose: (isOn: boolean) => void;
  onCount: (typed: string) => void;
}

function PlatformRule({ title, platform, least, onChoose, onCount }: PlatformRuleProps) {
  const theme = useTheme();
  const { id, metric_label } = platform;
  const isOffered = Boolean(platform.enabled);
  const countLabel = t('admin.rules.minimumCountOptionalId', {
    metric_label: verificationProviderCopy(id, 'metric_label', metric_label),
  });
  const isChosen = least !== undefined;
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
            value={least}
            onChangeText={onCount}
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
