/*
 * Runs the app's microphone against a fake `expo-audio` whose preparation and stopping finish only
 * when a test lets them, so that a close can be placed exactly between two steps. The fake
 * recorder and the fake audio mode write into one shared log, and the tests compare its order.
 */
import { Platform } from 'react-native';
import { openMicrophone } from '@/platform/recorder';

const log: string[] = [];
/**
 * The resolvers of the latest pending preparation and the latest pending stop. A later recorder
 * replaces them, so a test has to call the one it means before that happens.
 */
let prepared: (() => void) | undefined;
let stopped: (() => void) | undefined;

jest.mock('expo-audio', () => ({
  RecordingPresets: { HIGH_QUALITY: { ios: {}, android: {}, web: {} } },
  requestRecordingPermissionsAsync: async () => ({ granted: true }),
  setAudioModeAsync: async (mode: { allowsRecording: boolean }) =>
    void log.push(mode.allowsRecording ? 'listen' : 'play'),
  AudioModule: {
    AudioRecorder: class {
      uri = 'file:///cache/note.m4a';
      isRecording = false;
      prepareToRecordAsync = () =>
        new Promise<void>((done) => {
          prepared = done;
        });
      record() {
        this.isRecording = true;
        log.push('record');
      }
      stop = () =>
        new Promise<void>((done) => {
          stopped = () => {
            log.push('stop');
            done();
          };
        });
      getStatus = () => ({ durationMillis: 1_200, metering: -5 });
      release = () => undefined;
    },
  },
}));

/** Only an iPhone has to be told whether its sound plays or records. */
const onPhone = (steps: string[]) =>
  steps.filter((step) => Platform.OS === 'ios' || !['listen', 'play'].includes(step));

/**
 * The timer fires after the promise callbacks that are already queued, so the microphone has run
 * up to the step that the fake holds back.
 */
const settle = () => new Promise((done) => setTimeout(done));
beforeEach(() => log.splice(0));

test('a microphone that is closed while it starts never records, and releases the sound', async () => {
  const microphone = (await openMicrophone())!;
  const starting = microphone.start();
  await settle();
  const closing = microphone.close();
  prepared?.();
  await Promise.all([starting, closing]);
  expect(log).toEqual(onPhone(['listen', 'play']));
});

test('a microphone that stops slowly doesn’t take the sound from the next one', async () => {
  const open = async () => {
    const microphone = (await openMicrophone())!;
    const starting = microphone.start();
    await settle();
    return { microphone, starting };
  };
  const first = await open();
  prepared?.();
  await first.starting;
  expect(first.microphone.sample()).toEqual({ elapsed: 1_200, decibels: -5 });
  const closing = first.microphone.close();
  // The second microphone starts while the first one's stop is still pending. Its 'listen' has to
  // come after the first one's 'play' in the log, or it would record with the sound set to
  // playing.
  const second = await open();
  stopped?.();
  await closing;
  await settle();
  prepared?.();
  await second.starting;
  expect(log).toEqual(onPhone(['listen', 'record', 'stop', 'play', 'listen', 'record']));
});
