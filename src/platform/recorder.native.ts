import {
  AudioModule,
  type AudioRecorder,
  RecordingPresets,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { Microphone } from './recorder';

const { android, ios, web: _web, ...preset } = RecordingPresets.HIGH_QUALITY!;
const VOICE = {
  ...preset,
  numberOfChannels: 1,
  bitRate: 64_000,
  isMeteringEnabled: true,
  ...(Platform.OS === 'ios' ? ios : android),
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
  let isModeChanged = false;
  let stopping: Promise<void> | undefined;
  const stop = () => {
    isOver = true;
    return (stopping ??= recorder?.isRecording ? recorder.stop() : Promise.resolve());
  };

  return {
    async start() {
      await changeRecordingMode(async () => {
        if (isOver) return;
        isModeChanged = true;
        await setAudioModeAsync({ allowsRecording: true, playsInSilentMode: true });
      });
      if (isOver) return;
      const made = new AudioModule.AudioRecorder(VOICE);
      recorder = made;
      await made.prepareToRecordAsync();
      if (!isOver) made.record();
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
      if (isModeChanged) {
        // In the line at once: whoever opens the microphone next comes after it, however long stopping takes.
        await changeRecordingMode(async () => {
          await stopped;
          await setAudioModeAsync({ allowsRecording: false });
        }).catch(() => undefined);
      }
      await stopped;
      recorder?.release();
    },
  };
}
