/** The course of one voice note, from the microphone's opening until it is handed on or thrown away. */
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
  /** A held note couldn't be sent yet. */
  kind: 'starting' | 'recording' | 'stopping' | 'held';
  /** In milliseconds. */
  elapsed: number;
  /** The last ones, the newest at the end. */
  levels: readonly number[];
}

export interface Recording {
  /** Ends the recording and hands it on; a note that was held is handed on again. */
  finish: () => void;
  cancel: () => void;
  /** Its place on the screen has gone. */
  leave: () => void;
}

interface Listener {
  show: (state: RecordingState) => void;
  /** Takes the note, or leaves it here for another try. */
  take: (note: VoiceNote) => boolean;
  /** There is no note, and there will be none. */
  end: () => void;
}

const SAMPLE_MS = 100;
const SHORTEST_S = 0.8;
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

  /** Gives back what a recording takes from the rest of the app. The microphone's file goes, unless it was taken. */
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

  const hand = (made: VoiceNote) => {
    if (take(made)) void close(true);
    else become({ kind: 'held' });
  };

  const finish = async () => {
    if (isOver) return;
    if (note) return hand(note);
    if (!microphone || state.kind !== 'recording') return;
    clearInterval(timer);
    become({ kind: 'stopping' });
    const heard = microphone.sample().elapsed || state.elapsed;
    const file = await microphone.stop();
    if (isOver) return;
    const seconds = heard / 1000;
    if (!file || seconds < SHORTEST_S) {
      toast(t('VoiceRecorder.recordingIsTooShortVoicerecorder'));
      cancel();
      return;
    }
    // The microphone is free again while a note is held.
    void microphone.close();
    note = { ...file, duration: Math.round(seconds), waveform: waveformOf(state.levels) };
    hand(note);
  };
  const finishOrFail = () => void finish().catch(() => fail(t('api.somethingWentWrongTryAgain')));

  const listen = () => {
    const { elapsed, decibels } = microphone!.sample();
    const levels = [...state.levels.slice(1 - LEVELS_KEPT), levelOf(decibels)];
    become({ elapsed, levels });
    if (elapsed > LONGEST_MS) finishOrFail();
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
    finish: finishOrFail,
    cancel,
    leave: () => {
      if (!isOver) void close(false);
    },
  };
}
