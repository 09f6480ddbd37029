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

/** How the call stands, or how long it has lasted. `elapsed` is null until somebody is heard. */
export function CallStatus({ call, elapsed }: { call: CallRecord; elapsed: string | null }) {
  const isStill = useReducedMotion();
  const text = elapsed ?? statusText(call);
  return (
    // A clock that faded in at each second would flicker.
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
