import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import {
  acceptCall,
  type CallRecord,
  clearCall,
  connectedCall,
  declineCall,
  endCall,
  useCall,
} from '@/lib/call';
import { useMeeting } from '@/lib/meeting/use-meeting';
import { steadyNow } from '@/platform/time';
import {
  columns,
  Screen,
  Txt,
  useBackOnce,
  useButtonsBelowNotices,
  useClockUntil,
  useLightStatusBar,
  usePageTitle,
} from '../kit';
import { BRAND } from '../kit/look/theme';
import { CallButton } from './CallButton';
import { CallStatus } from './CallStatus';
import { RingingAvatar } from './RingingAvatar';

const END_SHOWN_MS = 1_400;
const SECOND = 1_000;
/** The space below the buttons. */
const END = 28;

/** The current direct call. The screen closes when there is none. */
export function CallScreen() {
  const call = useCall((state) => state.call);
  useBackOnce(call === null);
  useLightStatusBar();
  usePageTitle(t('call.kelvorCall'));
  return (
    <Screen style={styles.screen}>{call && <Conversation key={call.id} call={call} />}</Screen>
  );
}

function Conversation({ call }: { call: CallRecord }) {
  const { status, direction, token } = call;
  const { top, bottom } = useSafeAreaInsets();
  const measureButtons = useButtonsBelowNotices(END);
  const hasEnded = status === 'ended';
  const [startedAt, setStartedAt] = useState<number | null>(null);
  const now = useClockUntil(hasEnded ? null : startedAt, SECOND, steadyNow);
  const manner = {
    isAtEar: true,
    title: t('call.kelvorCall'),
    text: t('call.tapToReturnToTheCallCall'),
  };
  const { state, toggleMicrophone } = useMeeting(hasEnded ? null : token, manner, {
    onEvent(event) {
      if (event.type === 'participantJoined') {
        setStartedAt((known) => known ?? steadyNow());
        connectedCall();
      } else if (event.type === 'participantLeft') {
        void endCall();
      } else if (event.type === 'roomLeft') {
        void endCall(event.isLost ? 'failed' : 'ended');
      }
    },
    onJoined(meeting) {
      if (meeting.read().participants.length < 2) return;
      setStartedAt(steadyNow());
      connectedCall();
    },
    onFailed: () => void endCall('failed'),
  });

  useEffect(() => {
    if (!hasEnded) return undefined;
    const timer = setTimeout(clearCall, END_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [hasEnded]);

  const isIncoming = direction === 'in' && status === 'ringing';
  const isMuted = !state.audioEnabled;
  const elapsed =
    status === 'active' && startedAt !== null
      ? duration(Math.max(0, now - startedAt) / SECOND)
      : null;
  const name = localizeDisplayName(call.peerName);

  return (
    <ScrollView
      contentContainerStyle={[
        columns.panel,
        styles.content,
        { paddingTop: top + 40, paddingBottom: bottom + END },
      ]}
    >
      <View style={styles.person}>
        <RingingAvatar name={name} seed={call.chatId} rings={status !== 'active' && !hasEnded} />
        <Txt
          w="bold"
          size={26}
          color="#fff"
          center
          numberOfLines={3}
          accessibilityRole="header"
          aria-level={1}
          style={styles.name}
        >
          {name}
        </Txt>
        <CallStatus call={call} elapsed={elapsed} />
        <Txt size={13} color={PALE} center>
          {t('call.kelvorVoiceCallCall')}
        </Txt>
      </View>
      {!hasEnded && (
        <View onLayout={measureButtons} style={styles.buttons}>
          {isIncoming ? (
            <>
              <CallButton
                kind="end"
                icon="close"
                title={t('admin.rejectVerify')}
                onPress={() => void declineCall()}
              />
              <CallButton
                kind="answer"
                icon="phone"
                title={t('call.answerCall')}
                onPress={() => void acceptCall()}
              />
            </>
          ) : (
            <>
              <CallButton
                kind={isMuted ? 'muted' : 'microphone'}
                icon={isMuted ? 'micOff' : 'mic'}
                title={t(isMuted ? 'call.microphoneMutedCall' : 'call.microphoneCall')}
                disabled={status !== 'active'}
                onPress={() => void toggleMicrophone()}
              />
              <CallButton
                kind="end"
                icon="phone"
                isTurned
                title={t('call.endCallCall')}
                onPress={() => void endCall()}
              />
            </>
          )}
        </View>
      )}
    </ScrollView>
  );
}

/** The screen is dark in both themes. */
const PALE = '#B7C3CF';

const styles = StyleSheet.create({
  screen: { backgroundColor: BRAND.colors.bgDark },
  content: { flexGrow: 1, justifyContent: 'space-between', gap: 32, paddingHorizontal: 24 },
  person: { alignItems: 'center', gap: 10 },
  name: { maxWidth: '100%' }, // in the page, a long word would widen it
  buttons: { flexDirection: 'row', justifyContent: 'space-evenly', gap: 16 },
});
