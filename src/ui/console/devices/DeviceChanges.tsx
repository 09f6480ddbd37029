/*
 * Lists the open requests and lets staff approve or reject each. Both ways meet in `send`, which
 * hands the request to `decide`; approval first passes through a dialog, while rejection is sent
 * at once. `useDecisions` gets a way to take an item out of the loaded list and a way to load it
 * again, and `running` tells each card which decision about it is on its way.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dateTime, inOnePiece, labelled } from '@/i18n/format';
import { ask } from '@/lib/ask';
import { decision } from '@/lib/deeds';
import { deviceClassLabel } from '@/lib/device-link';
import { once } from '@/lib/doubt';
import type { DeviceChangeRequestRecord } from '@/lib/records';
import { ConsolePage } from '../../common/ConsolePage';
import { Button, showDialog, Txt, useLoad } from '../../kit';
import { ConsoleCard } from '../ConsoleCard';
import { ConsoleList } from '../ConsoleList';
import { useDecisions } from '../use-decisions';

/** Requests by users to replace a device that is linked to their account. */
export const DeviceChanges = () => (
  <ConsolePage title={t('deviceLink.changeAdmin')}>
    <Requests />
  </ConsolePage>
);

/**
 * The notices by action. `send` uses the same action as the key here, as the name of the running
 * decision and as the value sent to the server, so the words must agree in all three.
 */
const DECIDED = { approve: 'security.changeApproved', reject: 'security.changeRejected' } as const;

/**
 * Serves both the screen and the `decision` check in `send`, so both see the requests in the same
 * form.
 */
const loadRequests = async () => (await ask('GET /admin/device-changes')).requests;

function Requests() {
  const list = useLoad('changes', loadRequests, { untilDenied: true });
  const { reload, show } = list;
  // The filter drops just the given id from the list on the screen, so the other requests keep
  // their places without a new load.
  const { running, decide } = useDecisions(
    (id) => show((requests) => requests.filter((request) => request.id !== id)),
    reload,
  );
  const send = (id: string, action: 'approve' | 'reject') =>
    decide(id, action, t(DECIDED[action]), () =>
      once(
        'POST /admin/device-changes/:id',
        { id, body: { decision: action } },
        decision('device change', id, loadRequests),
      ),
    );
  // The title names the person, or gives the email when the name is empty. The email is added to
  // the text only if a name took the title, so it never appears twice; `filter` removes the empty
  // part and with it a blank line. A class other than 'mobile' gets the text for a secondary
  // device.
  const approve = ({ id, device_class, name, email }: DeviceChangeRequestRecord) =>
    showDialog(
      labelled(t('deviceLink.approve'), inOnePiece(name || email)),
      [
        name && email,
        t(device_class === 'mobile' ? 'deviceLink.changeMobile' : 'deviceLink.changeSecondary'),
      ]
        .filter(Boolean)
        .join('\n'),
      [
        { text: t('security.cancel'), style: 'cancel' },
        {
          text: t('deviceLink.approve'),
          style: 'destructive',
          // Nothing is sent before this press; cancelling leaves the request as it was.
          onPress: () => send(id, 'approve'),
        },
      ],
    );
  return (
    <ConsoleList
      list={list}
      keyOf={({ id }) => id}
      none={{ icon: 'devices', title: t('deviceLink.nonePending') }}
      state={running}
    >
      {(request) => (
        <RequestCard
          request={request}
          running={running(request.id)}
          onApprove={() => void approve(request)}
          onReject={() => send(request.id, 'reject')}
        />
      )}
    </ConsoleList>
  );
}

interface RequestCardProps {
  request: DeviceChangeRequestRecord;
  /** The decision that is being sent. */
  running: string | null;
  onApprove: () => void;
  onReject: () => void;
}

/**
 * While 'approve' is running, its button shows progress and both are disabled, so the opposite
 * decision can't be sent from this card meanwhile. Without a name the email becomes the heading,
 * and its own line is left out.
 */
function RequestCard({ request, running, onApprove, onReject }: RequestCardProps) {
  const { device_class, name, email, reason, created_at } = request;
  return (
    <ConsoleCard
      actions={
        <View style={styles.actions}>
          <Button
            small
            title={t('deviceLink.approve')}
            about={name || email}
            loading={running === 'approve'}
            disabled={running !== null}
            onPress={onApprove}
          />
          <Button
            small
            kind="secondary"
            title={t('deviceLink.reject')}
            about={name || email}
            loading={running === 'reject'}
            disabled={running !== null}
            onPress={onReject}
          />
        </View>
      }
    >
      <Txt size={13} w="bold" dim={3} accessibilityRole="header">
        {deviceClassLabel(device_class)}
      </Txt>
      <Txt w="bold">{name || email}</Txt>
      {name ? (
        <Txt size={14} dim={2}>
          {email}
        </Txt>
      ) : null}
      <Txt textFlow="content">{reason}</Txt>
      <Txt size={12.5} dim={3}>
        {dateTime(created_at, { dateStyle: 'medium', timeStyle: 'short' })}
      </Txt>
    </ConsoleCard>
  );
}

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
