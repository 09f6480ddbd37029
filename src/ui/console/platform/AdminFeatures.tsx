/*
 * Loads the platform's feature flags and shows a switch for each name in featureNames. Turning one
 * sends a patch, puts the server's answer in place of the loaded value and then starts a sync of
 * the store, so the new state comes from the server and not from the tap.
 */
import { t, tDynamic } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { type FeatureName, featureNames } from '@/lib/features';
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
import { refused } from '../decided';

/** Switches the platform's features on and off, at once and for everybody. */
export const AdminFeatures = () => (
  <ConsolePage title={t('features.title')}>
    <Features />
  </ConsolePage>
);

function Features() {
  const { loaded, reload, show } = useLoad('features', () => ask('GET /admin/features'), {
    untilDenied: true,
  });
  useFailureNotice(loaded);
  const [isChanging, change] = useChange();
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;

  // The body names one feature, so the patch doesn't carry this screen's perhaps outdated view of
  // the others.
  const turn = (name: FeatureName, isOn: boolean) =>
    void change(() => carryOut('PATCH /admin/features', { body: { [name]: isOn } }), {
      done: (features) => {
        show(features);
        void sync(true);
      },
      failed: refused(reload),
    });
  // A feature missing from the answer counts as off because of the comparison with true. While one
  // change runs, all the switches are disabled.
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
                value={loaded.value.features[name] === true}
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
