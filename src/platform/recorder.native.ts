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

/** Only iPhones need another audio mode for recording. */
const prepareSound = async (allowsRecording: boolean) => {
  if (Platform.OS !== 'ios') return;
  await setAudioModeAsync({ allowsRecording, playsInSilentMode: allowsRecording });
};

let lastModeChange: Promise<unknown> = Promise.resolve();

/** Runs changes one after the other: a closing recorder must not take the sound from a new one. */
function changeRecordingMode(change: () => Promise<unknown>): Promise<unknown> {
  const done = lastModeChange.then(change);
  lastModeChange = done.catch(() => undefined);
  return done;
}

/** Null if the user denies the microphone. */
export async function openMicrophone(): Promise<Microphone | null> {
  const { granted } = await requestRecordingPermissionsAsync();
  if (!granted) return null;

  let recorder: AudioRecorder | undefined;
  /** Once true, no recording starts. */
  let isOver = false;
  /** Set once recording has started, even if a phone call, say, has interrupted it since. */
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
        // Queued at once, so that the next recorder waits, however long stopping takes.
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
