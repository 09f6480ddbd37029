import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n';
import type { CallRecord } from '@/lib/call';
import { Txt, useReducedMotion } from '../kit';

const ENTER = FadeIn.duration(150);

function statusText({ status, direction, endReason }: CallRecord): string {
  if (status === 'ended') {
    if (endReason === 'declined') return t('call.callDeclinedCall');
    if (endReason === 'missed') return t('call.noAnswerCall');
    return t(endReason === 'failed' ? 'call.couldntConnectCall' : 'call.callEndedCall');
  }
  if (status === 'ringing' && direction === 'in') return t('call.incomingCallCall');
  return t(status === 'connecting' ? 'call.connectingCall' : 'call.ringingCall');
}

/** The call's status, or its duration. `elapsed` is null until the other person has joined. */
export function CallStatus({ call, elapsed }: { call: CallRecord; elapsed: string | null }) {
  const isStill = useReducedMotion();
  const text = elapsed ?? statusText(call);
  return (
    // The clock keeps its key: if it faded in each second, it would flicker.
    <Animated.View key={elapsed === null ? text : 'clock'} entering={isStill ? undefined : ENTER}>
      <Txt
        size={17}
        color="#fff"
        center
        accessibilityLiveRegion={elapsed === null ? 'polite' : 'none'}
      >
        {text}
      </Txt>
    </Animated.View>
  );
}
