/*
 * Draws one device class within a student's card: the name of the class, the facts about the
 * device or a note that there is none, and the actions beside them. The slot doesn't decide which
 * actions there are; it places what it gets as children.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { locationFact } from '@/lib/device-link';
import type { DeviceClass, StudentDeviceRecord } from '@/lib/records';
import { Facts, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { className, moment, platformName } from './devices';

interface DeviceSlotProps {
  deviceClass: DeviceClass;
  /**
   * Undefined if the student has no device of this class. The property itself must still be
   * passed.
   */
  device: StudentDeviceRecord | undefined;
  /** The actions for the device. */
  children: ReactNode;
}

/** The place for a device of one class. It may be empty. */
export function DeviceSlot({ deviceClass, device, children }: DeviceSlotProps) {
  // A missing or zero `last_seen` leaves `false` in the facts instead of a text. Only an `active`
  // of exactly false reads as signed out, so a record without that field gets no such label.
  const theme = useTheme();
  return (
    <View style={[styles.slot, { borderTopColor: theme.line }]}>
      <View style={styles.texts}>
        <Txt w="bold" size={13} dim={2}>
          {className(deviceClass)}
        </Txt>
        {device ? (
          <>
            <Facts
              size={14.5}
              of={[
                device.device,
                platformName(device.platform),
                locationFact(device.city, device.country),
              ]}
            />
            <Facts
              size={12.5}
              dim={2}
              of={[
                Boolean(device.last_seen) &&
                  t('security.lastSeen', { date: moment(device.last_seen) }),
                device.active === false && t('security.signedOut'),
              ]}
            />
          </>
        ) : (
          <Txt size={14} dim={3}>
            {t('security.noDevice')}
          </Txt>
        )}
      </View>
      {children}
    </View>
  );
}

/**
 * The texts count as 140 wide when the row is wrapped. Actions that don't fit beside that move to
 * the next line.
 */
const styles = StyleSheet.create({
  slot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    paddingTop: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 140 },
});
