import { requireNativeModule } from 'expo';
import { NativeModules, Platform } from 'react-native';
import type { MeetingManner } from '.';
import { shareSound } from '../sound-session';

const phone = requireNativeModule<{
  begin: (title: string, text: string, isAtEar: boolean) => void;
  end: () => void;
}>('PhoneConversation');

function release() {
  phone.end();
  // As a meeting opens, its library takes the phone for a call, and leaves it to others to end that.
  const { InCallManager } = NativeModules as { InCallManager: { stop: (tone?: string) => void } };
  if (Platform.OS === 'ios') InCallManager.stop('');
  else InCallManager.stop();
}

/** What a phone does for those who talk, beside the meeting itself. It ends with the last conversation. */
export function beginConversation({ title, text, isAtEar }: MeetingManner) {
  let isOver = false;
  const letGo = shareSound(release);
  /** To be told again when the microphone has opened: from then on it may stay so behind other apps. */
  const goOn = () => {
    if (isOver) return;
    try {
      phone.begin(title, text, isAtEar);
    } catch {
      // the app has just left the front, and the system keeps it going for a while only
    }
  };
  goOn();
  return {
    goOn,
    end: () => {
      isOver = true;
      return letGo();
    },
  };
}
