/*
 * Loads one link request by its id and lets the user approve or reject it. The loaded record goes
 * both to the part that describes the device and to the part that sends the decision. A sent
 * decision leads to a toast and back to the list of linked devices, while a failed one leaves the
 * buttons in place for another try. If the request can't be loaded, a 4xx answer ends in an empty
 * screen with a way back, and other failures offer to load again.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { BRAND } from '@/lib/brand';
import { deviceClassLabel, getDeviceLink, locationLabel } from '@/lib/device-link';
import { errText } from '@/lib/error-texts';
import { useFeature } from '@/lib/features';
import { router } from '@/lib/navigation';
import type { DeviceLinkRecord } from '@/lib/records';
import { plainScreen } from '@/lib/screens';
import { openPage } from '@/lib/share/open-page';
import { toast } from '@/lib/toast';
import {
  Announced,
  Button,
  Empty,
  goBack,
  Header,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  Txt,
  useChange,
  useLoad,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { LinkingOff } from './LinkingOff';
import { type Decision, useDecision } from './use-decision';

/** Shows which device wants to be linked to the account, and where it is. The user decides. */
export function ApproveLink({ id }: { id: string }) {
  const isOn = useFeature('device_linking');
  const title = t('deviceLink.approval');
  // Hooks must run in the same order on each render, so this call comes before the return for a
  // switched-off feature. The key is null in that case, in place of the id.
  const { loaded, reload } = useLoad(isOn ? id : null, () => getDeviceLink(id), { stays: true });
  if (!isOn) return <LinkingOff title={title} />;
  return (
    <Screen>
      <Header title={title} />
      {loaded.kind === 'ready' ? (
        <SafeScrollView contentContainerStyle={styles.content}>
          <Device link={loaded.value} />
          <Deciding link={loaded.value} />
        </SafeScrollView>
      ) : loaded.kind === 'failed' && isRefusal(loaded.error) ? (
        <Empty
          icon="devices"
          title={errText(loaded.error)}
          action={<Button small kind="secondary" title={t('common.back')} onPress={goBack} />}
        />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Screen>
  );
}

/** After a refusal, asking again wouldn't help. */
const isRefusal = (error: unknown): boolean =>
  error instanceof ApiError && error.status >= 400 && error.status < 500;

function Device({ link }: { link: DeviceLinkRecord }) {
  const theme = useTheme();
  // Can be an empty string. Then the text says that the location is unknown and the map button is
  // left out, so the address built below goes unused.
  const place = locationLabel(link.city, link.country);
  // The place is encoded because a space or an ampersand in it would break the query: "A & B"
  // becomes "A%20%26%20B".
  const map = `${BRAND.elsewhere.mapSearch}?api=1&query=${encodeURIComponent(place)}`;
  return (
    <Section title={deviceClassLabel(link.device_class)}>
      <View style={[styles.device, { backgroundColor: theme.surface }]}>
        <Txt w="bold" size={17}>
          {link.label || t('settings.deviceSessions')}
        </Txt>
        <Txt size={13} dim={2}>
          {t('deviceLink.location')}
        </Txt>
        <Txt>{place || t('deviceLink.unknownLocation')}</Txt>
        {place !== '' && (
          <Button
            small
            kind="secondary"
            title={t('deviceLink.map')}
            onPress={() => openPage(map)}
          />
        )}
      </View>
    </Section>
  );
}

function Deciding({ link }: { link: DeviceLinkRecord }) {
  const theme = useTheme();
  // One busy state serves both buttons, so neither can be pressed while a decision is under way.
  // The decision kept below only tells which of them shows the spinner.
  const [isBusy, change] = useChange();
  const [decision, setDecision] = useState<Decision>();
  const [failure, setFailure] = useState<string | null>(null);
  const send = useDecision(link);

  const decide = (next: Decision) => {
    setDecision(next);
    setFailure(null);
    void change(() => send(next), {
      // By now `send` has put the id among the decided ones, so the list leaves this request out
      // even before it loads again. If `stays()` is false, neither the toast nor the navigation
      // happens, but the decision still counts.
      done: (_, stays) => {
        if (!stays()) return;
        toast(t(next === 'approve' ? 'deviceLink.approved' : 'deviceLink.declined'));
        router.run((bound) => bound.dismissTo(plainScreen('settings/linked-devices')), stays);
      },
      failed: (error) => setFailure(errText(error)),
    });
  };
  return (
    <View style={styles.deciding}>
      <Txt w="bold">{t('deviceLink.warning')}</Txt>
      <Txt dim={2}>{t('deviceLink.networkHint')}</Txt>
      <Button
        title={t('deviceLink.approve')}
        loading={isBusy && decision === 'approve'}
        disabled={isBusy}
        onPress={() => decide('approve')}
      />
      <Button
        kind="secondary"
        title={t('deviceLink.reject')}
        loading={isBusy && decision === 'reject'}
        disabled={isBusy}
        onPress={() => decide('reject')}
      />
      <Announced center color={theme.danger}>
        {failure}
      </Announced>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: 8 },
  device: { gap: 6, padding: 16, alignItems: 'flex-start' },
  deciding: { gap: 12, padding: 16 },
});
