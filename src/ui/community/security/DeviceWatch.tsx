/*
 * Shows a community's members who changed devices and, to users with the right, the switch for
 * tracking. One request brings both the setting and the events. Turning the switch sends the new
 * setting, then updates the shown value and reloads it.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { useDeviceControl } from '@/lib/features';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Empty,
  LongList,
  Row,
  RowGuard,
  ScreenAwaited,
  Section,
  Switch,
  TextColumn,
  useChange,
  useFailureNotice,
  useLoad,
  useScreenBottomPadding,
} from '../../kit';
import { DeviceEventRow } from './DeviceEventRow';

/**
 * A rough height for the list to plan with. Real rows differ, for example when a member has no
 * email.
 */
const USUAL_ROW = 130;

/** The members who have recently used their account on another device. */
export const DeviceWatch = ({ id }: { id: string }) => (
  <CommunityPage id={id} title={t('chat.devices.trackDeviceChanges')} may={({ isTeam }) => isTeam}>
    {() => <Watch id={id} />}
  </CommunityPage>
);

function Watch({ id }: { id: string }) {
  const maySwitch = useDeviceControl('limits');
  const paddingBottom = useScreenBottomPadding();
  const { loaded, reload, show } = useLoad(id, () => ask('GET /chats/:id/device-events', { id }));
  useFailureNotice(loaded);
  // The switch shows `enabled !== isChanging`. With tracking on, it reads false during the change,
  // and with tracking off, true. So it stands at the chosen side while the request runs, and
  // returns if the request fails.
  const [isChanging, change] = useChange();

  const turn = (isOn: boolean) =>
    change(() => carryOut('PUT /chats/:id/device-watch', { id, body: { enabled: isOn } }), {
      // The shown value is set first, because the switch would otherwise fall back to the old side
      // between the end of the change and the answer to the reload.
      done: () => {
        show((watch) => ({ ...watch, enabled: isOn }));
        reload();
      },
    });

  if (loaded.kind !== 'ready') {
    return <ScreenAwaited loaded={loaded} retry={reload} />;
  }
  // With tracking off, events are hidden even if the server sends some. The empty list is then
  // blank, since it would be wrong to say that nobody has switched.
  const { enabled, events } = loaded.value;
  return (
    <LongList
      data={enabled ? events : []}
      keyExtractor={(event) => event.id}
      renderItem={({ item }) => (
        <RowGuard of={item}>
          <TextColumn>
            <DeviceEventRow e={item} />
          </TextColumn>
        </RowGuard>
      )}
      recycleItems
      estimatedItemSize={USUAL_ROW}
      ListHeaderComponent={
        maySwitch ? (
          <TextColumn>
            <Section>
              <Row
                title={t('chat.devices.turnOnTrackingId')}
                sub={t('chat.devices.eachAccountWorksOnOneDeviceYouId')}
                right={
                  <Switch
                    value={enabled !== isChanging}
                    disabled={isChanging}
                    onValueChange={turn}
                  />
                }
              />
            </Section>
          </TextColumn>
        ) : null
      }
      ListEmptyComponent={
        enabled ? (
          <Empty icon="devices" title={t('chat.devices.noneOfYourMembersHaveSwitchedDevicesId')} />
        ) : (
          <View />
        )
      }
      contentContainerStyle={{ paddingBottom }}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
