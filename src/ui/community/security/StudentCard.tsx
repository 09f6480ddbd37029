/*
 * Draws a student's card: warning flags, a slot for each device class, and the buttons that the
 * user's rights and the student's state allow. The buttons all come from `buttonFor`, which passes
 * an action to `askAndChange` along with its question. The card has no state of its own. `isBusy`
 * and `running` are shared with the other cards, so one action at work disables the buttons on all
 * of them.
 */
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { joinFacts } from '@/i18n/format';
import { carryOut } from '@/lib/carry-out';
import { useDeviceControl, useFeature } from '@/lib/features';
import type { Calls, SecurityStudentRecord, StudentDeviceRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { Button, Pill, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { rethrowAsLeft } from '../members/has-left';
import { costWords, removalCost } from '../members/removal-cost';
import { DEVICE_CLASSES, deviceOf, platformName, studentName } from './devices';
import { DeviceSlot } from './DeviceSlot';
import type { Supervision } from './use-supervision';

interface StudentCardProps {
  chatId: string;
  student: SecurityStudentRecord;
  /**
   * Comes with the server's overview, unlike the other rights, which the card looks up itself.
   */
  canBan: boolean;
  supervision: Pick<Supervision<unknown>, 'isBusy' | 'running' | 'askAndChange'>;
}

/** The server's name for an action, and the title of its button and question. */
type Action = readonly [
  action: Calls['POST /chats/:id/security/students/:uid']['body']['action'],
  title: TextKey,
];
const REVOKE: Action = ['revoke_device', 'security.revokeDevice'];
const RESTORE: Action = ['restore_device', 'security.restoreDevice'];
const UNLOCK_CODE: Action = ['unlock_link_code', 'deviceLink.codeUnlock'];
const UNLOCK: Action = ['unlock', 'security.unlock'];
const BAN: Action = ['ban', 'security.ban'];
const UNBAN: Action = ['unban', 'security.unban'];
/**
 * `includes` compares by identity, as does the check for `BAN`. It works because the buttons are
 * built from these very constants; an equal copy wouldn't be found.
 */
const DESTRUCTIVE = [BAN, REVOKE];

/** A student's devices, with the team's actions. */
export function StudentCard({ chatId, student, canBan, supervision }: StudentCardProps) {
  const theme = useTheme();
  const mayRulePlatforms = useDeviceControl('platforms');
  const mayRuleCapture = useDeviceControl('capture');
  const mayLink = useFeature('device_linking');
  const { isBusy, running, askAndChange } = supervision;
  const { user } = student;
  const name = studentName(user);

  // May be undefined, since users outside the group can manage its security. No cost is looked up
  // then.
  const chat = useStore(({ chats }) => chats[chatId]);
  const hasPayments = useFeature('payments');
  /** The server doesn't say whether this kind of ban causes a refund, so the warning is vague. */
  const warnOfCost = async () => {
    // Passed on as a function, so the cost isn't looked up while the card is drawn. A paid cost
    // and an unknown one lead to the same wording. Null means that there is nothing to warn of.
    const cost = chat ? await removalCost(chat, user.id, hasPayments) : null;
    return cost === 'unknown' || cost?.paid ? costWords('unknown', name) : null;
  };

  // With a device, the action concerns its session. Without one, it concerns the student.
  const buttonFor = (action: Action, device?: StudentDeviceRecord) => {
    const [code, title] = action;
    const deviceName = device && (device.device || platformName(device.platform));
    // Names the button across all cards. Revoking session 5 gives 'revoke_device 5', so the
    // student's other devices don't show as loading. Without a device, the user's id takes that
    // place, and the code keeps 'unlock' and 'ban' apart.
    const id = `${code} ${device?.session_id ?? user.id}`;
    return (
      <Button
        key={code}
        small
        title={t(title)}
        about={deviceName || name}
        kind={action === BAN ? 'danger' : 'secondary'}
        loading={running === id}
        disabled={isBusy}
        onPress={() =>
          askAndChange({
            id,
            title: t(title),
            about: joinFacts([name, deviceName]),
            warning: action === BAN ? warnOfCost : undefined,
            isDestructive: DESTRUCTIVE.includes(action),
            // Without a device, the spread adds nothing and the body holds only the action.
            work: () =>
              carryOut('POST /chats/:id/security/students/:uid', {
                id: chatId,
                uid: user.id,
                body: { action: code, ...(device && { session_id: device.session_id }) },
              }).catch(rethrowAsLeft),
          })
        }
      />
    );
  };

  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <Txt w="bold" size={16} accessibilityRole="header">
        {name}
      </Txt>
      <Flags student={student} />
      {DEVICE_CLASSES.map((deviceClass) => {
        // A class without a device still gets its slot, so the classes stand in the same order on
        // each card. A button needs a session id, and `excluded` decides between restoring and
        // revoking.
        const device = deviceOf(student, deviceClass);
        return (
          <DeviceSlot key={deviceClass} deviceClass={deviceClass} device={device}>
            {device?.session_id &&
              mayRulePlatforms &&
              buttonFor(device.excluded ? RESTORE : REVOKE, device)}
          </DeviceSlot>
        );
      })}
      <View style={styles.actions}>
        {Boolean(student.link_code_locked_until) && mayLink && buttonFor(UNLOCK_CODE)}
        {Boolean(student.locked_at) && mayRuleCapture && buttonFor(UNLOCK)}
        {canBan && buttonFor(student.banned ? UNBAN : BAN)}
      </View>
    </View>
  );
}

/**
 * Pairs a field of the record with the text of its pill. `satisfies` checks the names, while `as
 * const` keeps them literal.
 */
const FLAGS = [
  ['recent_concurrency', 'deviceLink.concurrent'],
  ['link_code_locked_until', 'deviceLink.codeFlag'],
  ['locked_at', 'security.locked'],
  ['banned', 'security.banned'],
] as const satisfies [keyof SecurityStudentRecord, TextKey][];

function Flags({ student }: { student: SecurityStudentRecord }) {
  const theme = useTheme();
  const raised = FLAGS.filter(([field]) => Boolean(student[field]));
  // Kept apart from `FLAGS` because its pill comes first and has the default colors.
  const hasSwitched = Boolean(student.recent_switch);
  // An empty row would still add the card's gap of 10 between the name and the devices.
  if (!hasSwitched && raised.length === 0) return null;
  return (
    <View style={styles.flags}>
      {hasSwitched && <Pill text={t('security.recentSwitch')} />}
      {raised.map(([field, title]) => (
        <Pill key={field} text={t(title)} color={theme.danger} bg={theme.surface2} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 10, padding: 14, marginHorizontal: 12, marginTop: 10, borderRadius: radius.l },
  flags: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
