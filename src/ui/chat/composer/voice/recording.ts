/** Records one voice note: from opening the microphone until the note is sent or discarded. */
import { AppState } from 'react-native';
import { t } from '@/i18n';
import { lockMedia } from '@/lib/media-focus';
import { holdOtaRecording } from '@/lib/shell/script-updates';
import { toast } from '@/lib/toast';
import { deleteFile } from '@/platform/files';
import { haptic } from '@/platform/haptics';
import { type Microphone, openMicrophone } from '@/platform/recorder';
import { LEVELS_KEPT, levelOf, waveformOf } from './levels';

export interface VoiceNote {
  uri: string;
  mime: string;
  /** In whole seconds. */
  duration: number;
  waveform: number[];
}

export interface RecordingState {
  /** A held note waits for the user: it can't be sent yet, or they left the chat while recording. */
  kind: 'starting' | 'recording' | 'stopping' | 'held';
  /** In milliseconds. */
  elapsed: number;
  /** The latest levels, the newest at the end. */
  levels: readonly number[];
}

export interface Recording {
  /** Ends the recording and hands the note on. Can be repeated while the note is held. */
  finish: () => void;
  cancel: () => void;
  /** Closes the microphone and holds the note. Cancels a recording that has only just begun. */
  rest: () => void;
  /** Called when the recorder is unmounted. */
  leave: () => void;
}

interface Listener {
  show: (state: RecordingState) => void;
  /** Returns whether the note was taken. If not, it is held for another try. */
  take: (note: VoiceNote) => boolean;
  /** Called when there will be no note. */
  end: () => void;
}

const SAMPLE_MS = 100;
const SHORTEST_MS = 800;
const LONGEST_MS = 600_000;

const discard = (uri: string) => void deleteFile(uri).catch(() => undefined);

export function beginRecording({ show, take, end }: Listener): Recording {
  const unlockMedia = lockMedia();
  const releaseUpdates = holdOtaRecording();
  let microphone: Microphone | null = null;
  let timer: ReturnType<typeof setInterval> | undefined;
  let state: RecordingState = { kind: 'starting', elapsed: 0, levels: [] };
  let note: VoiceNote | undefined;
  let isOver = false;

  const become = (next: Partial<RecordingState>) => {
    state = { ...state, ...next };
    show(state);
  };

  /** Releases what the recording blocks in the app. Deletes its file, unless the note was taken. */
  const close = async (isTaken: boolean) => {
    isOver = true;
    clearInterval(timer);
    unlockMedia();
    const file = isTaken ? null : (note ?? (await microphone?.stop().catch(() => null)));
    await microphone?.close();
    if (file) discard(file.uri);
    releaseUpdates();
  };
  const cancel = () => {
    if (isOver) return;
    void close(false);
    end();
  };
  const fail = (text: string) => {
    if (isOver) return;
    toast(text, 'err');
    cancel();
  };

  const hold = () => become({ kind: 'held' });
  const hand = (made: VoiceNote) => {
    if (take(made)) void close(true);
    else hold();
  };

  const stop = async (handOn: (made: VoiceNote) => void) => {
    if (isOver || !microphone || state.kind !== 'recording') return;
    clearInterval(timer);
    become({ kind: 'stopping' });
    const heard = microphone.sample().elapsed || state.elapsed;
    const file = await microphone.stop();
    if (isOver) return;
    if (!file || heard < SHORTEST_MS) {
      toast(t('VoiceRecorder.recordingIsTooShortVoicerecorder'));
      cancel();
      return;
    }
    // While a note is held, other sounds may play.
    void microphone.close();
    unlockMedia();
    note = { ...file, duration: Math.round(heard / 1000), waveform: waveformOf(state.levels) };
    handOn(note);
  };
  const stopOrFail = (handOn: (made: VoiceNote) => void) =>
    void stop(handOn).catch(() => fail(t('api.somethingWentWrongTryAgain')));
  const finish = () => {
    if (note && !isOver) hand(note);
    else stopOrFail(hand);
  };
  const rest = () => {
    const { kind, elapsed } = state;
    const isWorthless = kind === 'starting' || (kind === 'recording' && elapsed < SHORTEST_MS);
    if (isWorthless) cancel();
    else stopOrFail(hold);
  };

  const listen = () => {
    const { elapsed, decibels } = microphone!.sample();
    const levels = [...state.levels.slice(1 - LEVELS_KEPT), levelOf(decibels)];
    become({ elapsed, levels });
    if (elapsed <= LONGEST_MS) return;
    if (AppState.currentState === 'active') finish();
    else rest(); // the user isn't there to see it sent
  };

  const start = async () => {
    microphone = await openMicrophone();
    if (!microphone) return fail(t('VoiceRecorder.allowMicrophoneAccessToRecord'));
    if (!isOver) await microphone.start();
    if (isOver) return microphone.close();
    haptic('medium');
    become({ kind: 'recording' });
    timer = setInterval(listen, SAMPLE_MS);
  };
  start().catch(() => fail(t('VoiceRecorder.couldntStartRecordingVoicerecorder')));

  return {
    finish,
    cancel,
    rest,
    leave: () => {
      if (!isOver) void close(false);
    },
  };
}
