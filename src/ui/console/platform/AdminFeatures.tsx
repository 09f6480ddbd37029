import { t, tDynamic } from '@/i18n';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { type FeatureName, featureNames } from '@/lib/features';
import type { FeaturesAnswer } from '@/lib/records';
import { sync } from '@/lib/store';
import { ConsolePage } from '../../common/ConsolePage';
import {
  Row,
  SafeScrollView,
  ScreenAwaited,
  Section,
  Switch,
  useChange,
  useFailureNotice,
  useLoad,
} from '../../kit';

/** What there is on the platform at all: a switch turned here counts for everybody at once. */
export const AdminFeatures = () => (
  <ConsolePage title={t('features.title')}>
    <Features />
  </ConsolePage>
);

async function askFeatures(...call: Parameters<typeof ask>): Promise<FeaturesAnswer['features']> {
  const answer = await ask<Partial<FeaturesAnswer> | null>(...call);
  if (!answer?.features) throw badAnswer();
  return answer.features;
}

function Features() {
  const { loaded, reload, show } = useLoad('features', () => askFeatures('GET', '/admin/features'));
  useFailureNotice(loaded);
  const [isChanging, change] = useChange();
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;

  const turn = (name: FeatureName, isOn: boolean) =>
    void change(() => askFeatures('PATCH', '/admin/features', { [name]: isOn }), {
      done: (features) => {
        show(features);
        void sync(true);
      },
    });
  return (
    <SafeScrollView>
      <Section>
        {featureNames.map((name) => (
          <Row
            key={name}
            title={tDynamic(`features.${name}`)}
            sub={tDynamic(`features.${name}Description`)}
            right={
              <Switch
                accessibilityLabel={tDynamic(`features.${name}`)}
                value={loaded.value[name] === true}
                disabled={isChanging}
                onValueChange={(isOn) => turn(name, isOn)}
              />
            }
          />
        ))}
      </Section>
    </SafeScrollView>
  );
}
