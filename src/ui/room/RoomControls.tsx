/*
 * Picks the buttons for the bottom of a voice room from the user's role, stage status and
 * microphone. On stage there is a microphone switch, and for non-hosts a button to leave the
 * stage. A non-host off stage sees either a join button, once accepted, or the hand button. Hosts
 * get the mode and end buttons whether on stage or not. The buttons act through `visit`, `host` or
 * the meeting and then follow the values that come back, with no local copy of the state.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { haptic } from '@/platform/haptics';
import { columns, Icon, type IconName, Press, Txt, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';
import type { HostActions } from './use-host-actions';
import type { RoomVisit } from './use-voice-room';

interface ControlProps {
  icon: IconName;
  title: string;
  onPress: () => void;
  /** It is switched on, or it is the suggested next step. */
  isLit?: boolean;
  /**
   * Fills the sign with the danger colour, and wins over `isLit` if both are set.
   */
  isDanger?: boolean;
  disabled?: boolean;
  haptic?: boolean;
}

/**
 * What remains in `press` is `onPress`, `disabled` and `haptic`, handed on to `Press` unchanged.
 */
function Control({ icon, title, isLit, isDanger, ...press }: ControlProps) {
  const theme = useTheme();
  const fill = isDanger ? theme.danger : theme.accent;
  // Decides background and icon together: a white icon needs the filled background, an unfilled
  // one takes the ink colour.
  const isFilled = !!isLit || !!isDanger;
  return (
    <Press {...press} accessibilityLabel={title} style={styles.control}>
      <View
        style={[
          styles.sign,
          { backgroundColor: isFilled ? underWhite(theme, fill) : theme.surface2 },
        ]}
      >
        <Icon name={icon} color={isFilled ? '#fff' : theme.ink} />
      </View>
      <Txt size={12.5} center dim={2}>
        {title}
      </Txt>
    </Press>
  );
}

interface RoomControlsProps {
  visit: RoomVisit;
  host: HostActions;
  chooseMode: () => void;
}

/** The buttons for what the user can do in the room. */
export function RoomControls({ visit, host, chooseMode }: RoomControlsProps) {
  const { bottom } = useSafeAreaInsets();
  const { isHost, isOnStage, isMuted, meeting, stageStatus } = visit;
  // Without a meeting the whole chain is skipped, including the `catch`. A rejection is dropped,
  // and the button stays for as long as `isOnStage` does.
  const leaveStage = () => void meeting?.leaveStage().catch(() => undefined);
  return (
    <View style={[columns.text, styles.row, { paddingBottom: bottom + 8 }]}>
      {isOnStage && (
        <Control
          icon={isMuted ? 'micOff' : 'mic'}
          title={t(isMuted ? 'room.unmuteMicrophoneId' : 'room.muteMicrophoneId')}
          isLit={!isMuted}
          onPress={() => void visit.toggleMicrophone()}
        />
      )}
      {!isOnStage && !isHost && stageStatus === 'ACCEPTED_TO_JOIN_STAGE' && (
        <Control
          icon="mic"
          title={t('room.joinTheStageToSpeakId')}
          isLit
          onPress={() => void visit.joinStage()}
        />
      )}
      {!isOnStage && !isHost && stageStatus !== 'ACCEPTED_TO_JOIN_STAGE' && (
        <HandControl visit={visit} />
      )}
      {isOnStage && !isHost && (
        <Control icon="logout" title={t('room.leaveTheStageId')} onPress={leaveStage} />
      )}
      {isHost && (
        <>
          <Control icon="users" title={t('room.microphonesId')} onPress={chooseMode} />
          <Control
            isDanger
            icon="close"
            title={t('room.endRoomId')}
            disabled={host.isEnding}
            onPress={host.end}
          />
        </>
      )}
    </View>
  );
}

function HandControl({ visit: { room, stageStatus, meeting } }: { visit: RoomVisit }) {
  const myId = useStore((state) => state.me?.id);
  // Until the user's id is known, they count as not blocked.
  const isBlocked = myId !== undefined && !!room?.banned?.includes(myId);
  // Comes from the meeting's status, so a failed request leaves the hand as it was.
  const isRaised = stageStatus === 'REQUESTED_TO_JOIN_STAGE';
  // One handler both raises and lowers, depending on `isRaised` at the last render. Errors end in
  // the `catch`, so the promise that `onPress` discards doesn't reject.
  const change = async () => {
    // Given before the request, so the press is felt without waiting for the network. The button
    // itself is passed `haptic={false}`.
    haptic('medium');
    try {
      if (isRaised) {
        // Lowering the hand shows no toast.
        await meeting?.cancelRequestAccess();
      } else if (meeting) {
        // Awaited before the toast, so a rejected request doesn't claim that the hand is up.
        await meeting.requestAccess();
        toast(t('room.handRaisedTheAdminCanSeeYourId'));
      }
    } catch {
      // the button shows the actual state
    }
  };
  return (
    <Control
      icon="hand"
      title={t(
        isBlocked
          ? 'room.theAdminBlockedYourMicrophoneId'
          : isRaised
            ? 'room.lowerHandId'
            : 'room.raiseHandId',
      )}
      isLit={isRaised}
      disabled={!meeting || isBlocked || room?.mode === 'host_only'}
      haptic={false}
      onPress={() => void change()}
    />
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    gap: 8,
    paddingHorizontal: 12,
    paddingTop: 10,
  },
  control: { flex: 1, maxWidth: 190, alignItems: 'center', gap: 4, minWidth: 0, borderRadius: 12 },
  sign: { width: 50, height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center' },
});
