import {
  AudioModule,
  type AudioRecorder,
  RecordingPresets,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { Microphone } from './recorder';
import { shareSound } from './sound-session';

const { android, ios, web: _web, ...preset } = RecordingPresets.HIGH_QUALITY!;
const VOICE = {
  ...preset,
  numberOfChannels: 1,
  bitRate: 64_000,
  isMeteringEnabled: true,
  ...(Platform.OS === 'ios' ? ios : android),
};

/** Only an iPhone has to be prepared for it. */
const prepareSound = async (allowsRecording: boolean) => {
  if (Platform.OS !== 'ios') return;
  await setAudioModeAsync({ allowsRecording, playsInSilentMode: allowsRecording });
};

let lastModeChange: Promise<unknown> = Promise.resolve();

/** One after the other: a recorder that closes must not take the sound from one that has just opened. */
function changeRecordingMode(change: () => Promise<unknown>): Promise<unknown> {
  const done = lastModeChange.then(change);
  lastModeChange = done.catch(() => undefined);
  return done;
}

/** Null when the user doesn't let the app listen. */
export async function openMicrophone(): Promise<Microphone | null> {
  const { granted } = await requestRecordingPermissionsAsync();
  if (!granted) return null;

  let recorder: AudioRecorder | undefined;
  /** From then on nothing begins to record. */
  let isOver = false;
  /** Set once it has begun, and maybe been interrupted since, as by a phone call. */
  let begun: AudioRecorder | undefined;
  let releaseSound: (() => Promise<void>) | undefined;
  let stopping: Promise<void> | undefined;
  const stop = () => {
    isOver = true;
    return (stopping ??= begun?.stop() ?? Promise.resolve()); // which completes the file
  };

  return {
    async start() {
      await changeRecordingMode(async () => {
        if (isOver) return;
        releaseSound = shareSound(() => prepareSound(false));
        await prepareSound(true);
      });
      if (isOver) return;
      const made = new AudioModule.AudioRecorder(VOICE);
      recorder = made;
      await made.prepareToRecordAsync();
      if (isOver) return;
      begun = made;
      made.record();
    },
    sample() {
      const { durationMillis = 0, metering = null } = recorder?.getStatus() ?? {};
      return { elapsed: durationMillis, decibels: metering };
    },
    async stop() {
      await stop();
      return recorder?.uri ? { uri: recorder.uri, mime: 'audio/mp4' } : null;
    },
    async close() {
      const stopped = stop().catch(() => undefined);
      if (releaseSound) {
        // In the line at once: whoever opens the microphone next comes after it, however long stopping takes.
        await changeRecordingMode(async () => {
          await stopped;
          await releaseSound?.();
        }).catch(() => undefined);
      }
      await stopped;
      recorder?.release();
    },
  };
}
