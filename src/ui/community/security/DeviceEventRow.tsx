/*
 * Draws one device event as a card: who it concerns, what happened, from which device to which,
 * and when. Everything comes from the record passed in. The row keeps no state and makes no calls.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import type { DeviceEventRecord } from '@/lib/records';
import { Avatar, Icon, Pill, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { moment } from './devices';

/** A member has changed to another device, or was stopped from changing back. */
export function DeviceEventRow({ e }: { e: DeviceEventRecord }) {
  const theme = useTheme();
  // If `locked_until` isn't a number, the last line shows just the time of the event. If it is,
  // and `at` is set, the line shows both times.
  const { user, email, from, to, at, locked_until: lockedUntil } = e;
  // An empty name also leads on to the username, which `??` wouldn't do.
  const name = localizeDisplayName(user.name || user.username || '');
  // A kind other than 'switch' is shown as a blocked return, in the danger color.
  const hasSwitched = e.kind === 'switch';
  // Stands in for a device without a name, on either side of the arrow.
  const unnamed = t('settings.deviceSessions');
  return (
    <View style={[styles.row, { backgroundColor: theme.surface }]}>
      <Avatar uri={user.avatar} name={name} size={42} seed={user.id} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Txt w="bold" style={styles.shrinks}>
            {name}
          </Txt>
          <Pill
            text={t(
              hasSwitched
                ? 'DeviceEventRow.switchedDevices'
                : 'DeviceEventRow.returnAttemptBlockedDeviceeventrow',
            )}
            color={hasSwitched ? theme.ink2 : theme.danger}
            bg={theme.surface2}
          />
        </View>
        {email ? (
          <Txt size={13} dim={2}>
            {email}
          </Txt>
        ) : null}
        <View style={styles.line}>
          <Txt size={14} style={styles.shrinks}>
            {from || unnamed}
          </Txt>
          <Icon name="arrowEnd" size={16} color={theme.ink3} />
          <Txt size={14} style={styles.shrinks}>
            {to || unnamed}
          </Txt>
        </View>
        <Txt size={12.5} dim={3}>
          {Boolean(at) && typeof lockedUntil === 'number'
            ? t('DeviceEventRow.lockedUntilDeviceeventrow', {
                date: moment(at),
                unlock: moment(lockedUntil),
              })
            : moment(at)}
        </Txt>
      </View>
    </View>
  );
}

/**
 * `shrinks` lets long names break within the line, as texts in React Native don't shrink by
 * default.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    gap: 12,
    padding: 14,
    marginHorizontal: 12,
    marginTop: 10,
    borderRadius: radius.l,
  },
  texts: { flex: 1, gap: 3 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  shrinks: { flexShrink: 1 },
});
