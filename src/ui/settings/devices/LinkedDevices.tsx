/*
 * Lists the link requests that await a decision, followed by a section for each device class. A
 * single load, repeated at an interval, feeds both, and the form for changes asks for a reload
 * after it has sent a request. Pressing a request opens the screen where it is decided, and that
 * screen's decisions reach this list through a shared store. If a repeated load fails, the whole
 * list gives way to the error.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dateTime, joinFacts } from '@/i18n/format';
import { deviceClasses, deviceClassLabel, locationFact, locationLabel } from '@/lib/device-link';
import { errText } from '@/lib/error-texts';
import { useFeature } from '@/lib/features';
import { router } from '@/lib/navigation';
import type { DeviceClass, LinkedDevicesRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import {
  Announced,
  Button,
  Facts,
  FocusArea,
  Header,
  Row,
  SafeKeyboardScrollView,
  Screen,
  ScreenAwaited,
  Section,
  Txt,
  useLoad,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { DeviceChange } from './DeviceChange';
import { LinkingOff } from './LinkingOff';
import { loadDevices } from './load-devices';
import { type ChangeForm, useChangeForm } from './use-change-form';
import { useUndecided } from './use-decision';

/** How soon requests by other devices and the staff's decisions show. */
const EVERY_MS = 5_000;

/** The account's linked devices, one of each class, and requests to link more. */
export function LinkedDevices() {
  const isOn = useFeature('device_linking');
  const title = t('deviceLink.title');
  const { loaded, reload } = useLoad(isOn ? 'devices' : null, loadDevices, { every: EVERY_MS });
  // Reloads after sending, so that the new request appears among `changes` and its section shows
  // that it is pending instead of offering the button again.
  const form = useChangeForm(reload);
  // A load can be ready and still carry a failure: the value is then from an earlier load, and the
  // latest one failed.
  const failure = loaded.kind === 'ready' ? loaded.failure : undefined;
  const isRefused = loaded.kind === 'ready' && !loaded.value.enabled;
  // A failure goes before the refusal, since `enabled` may be outdated then. With `enabled` false
  // and a failure, the error shows; with `enabled` false and no failure, the notice that linking
  // is unavailable does.
  if (!isOn || (isRefused && failure === undefined)) return <LinkingOff title={title} />;
  return (
    <Screen>
      <Header title={title} />
      {loaded.kind !== 'ready' ? (
        <ScreenAwaited loaded={loaded} retry={reload} />
      ) : failure !== undefined ? (
        // The requests may have been decided meanwhile, so nobody may act on them.
        <Announced center style={styles.failure}>
          {errText(failure)}
        </Announced>
      ) : (
        <SafeKeyboardScrollView bottomOffset={80}>
          <View style={styles.enter}>
            <Button
              title={t('deviceLink.enter')}
              onPress={() => router.push('/device-link/enter')}
            />
          </View>
          <Requests requests={loaded.value.requests} />
          {deviceClasses.map((deviceClass) => (
            <Place key={deviceClass} deviceClass={deviceClass} {...loaded.value} form={form} />
          ))}
        </SafeKeyboardScrollView>
      )}
    </Screen>
  );
}

/**
 * Filters through the store of decided ids, so a request disappears as soon as its decision is
 * sent, not only at the next load. With nothing left, it renders nothing, not even a title. It
 * calls a hook, so it must be rendered as a component.
 */
const Requests = ({ requests }: Pick<LinkedDevicesRecord, 'requests'>) =>
  useUndecided(requests).map(({ id, device_class, label, city, country }) => (
    <Section key={id}>
      <Row
        icon="devices"
        title={t('deviceLink.approval')}
        sub={joinFacts([deviceClassLabel(device_class), label, locationFact(city, country)])}
        onPress={() => router.push(screenOf('device-link', id))}
      />
    </Section>
  ));

/**
 * Both lists hold the entries of all classes. Each section picks its own from them.
 */
interface PlaceProps extends Pick<LinkedDevicesRecord, 'devices' | 'changes'> {
  deviceClass: DeviceClass;
  form: ChangeForm;
}

/** The linked device of one class. It stays until the staff allow a change. */
function Place({ deviceClass, devices, changes, form }: PlaceProps) {
  const theme = useTheme();
  // Undefined if no device of this class is linked, and then the section shows a text without a
  // button. With a device, the button appears only while `changes` has no entry for the class,
  // which keeps the user from asking twice.
  const device = devices.find(({ device_class }) => device_class === deviceClass);
  return (
    <Section title={deviceClassLabel(deviceClass)}>
      <FocusArea style={[styles.place, { backgroundColor: theme.surface }]}>
        {device ? (
          <>
            <Txt w="bold">{device.label || t('settings.deviceSessions')}</Txt>
            <Facts
              size={13}
              dim={2}
              of={[dateTime(device.linked_at, { dateStyle: 'medium', timeStyle: 'short' })]}
            />
            <Txt size={13} dim={2}>
              {locationLabel(device.city, device.country) || t('deviceLink.unknownLocation')}
            </Txt>
            {changes.some(({ device_class }) => device_class === deviceClass) ? (
              <Txt dim={2}>{t('deviceLink.changePending')}</Txt>
            ) : (
              <DeviceChange deviceClass={deviceClass} form={form} />
            )}
          </>
        ) : (
          <Txt dim={2}>{t('deviceLink.empty')}</Txt>
        )}
      </FocusArea>
    </Section>
  );
}

const styles = StyleSheet.create({
  enter: { paddingHorizontal: 16, paddingTop: 16 },
  place: { gap: 4, padding: 16 },
  failure: { marginTop: 40, paddingHorizontal: 24 },
});
