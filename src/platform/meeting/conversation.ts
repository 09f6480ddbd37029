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
  // The meeting's library puts the phone into call mode when it opens, and never ends that.
  const { InCallManager } = NativeModules as { InCallManager: { stop: (tone?: string) => void } };
  if (Platform.OS === 'ios') InCallManager.stop('');
  else InCallManager.stop();
}

/** Keeps the app running behind other apps during a conversation, until the last one ends. */
export function beginConversation({ title, text, isAtEar }: MeetingManner) {
  let isOver = false;
  const letGo = shareSound(release);
  /** Call it again when the microphone has opened: only then may it stay open behind other apps. */
  const goOn = () => {
    if (isOver) return;
    try {
      phone.begin(title, text, isAtEar);
    } catch {
      // the app has just gone to the background, where it runs on only briefly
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
