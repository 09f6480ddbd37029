/** Updates of the app's scripts: they are fetched quietly, and the critical ones ask for the app to be reopened. */
import { create } from 'zustand';
import { steadyNow } from '@/platform/time';
import { type DownloadedUpdate, downloadUpdate } from '@/platform/updates';
import { isRealtimeHeld } from '../store/live/realtime';

const PAUSE_MS = 1_800_000;

/** How many voice notes are being recorded. */
export const useOtaRecording = create<{ count: number }>()(() => ({ count: 0 }));

/** Keeps the app from being reopened until the returned function is called. */
export function holdOtaRecording(): () => void {
  const change = (by: number) =>
    useOtaRecording.setState(({ count }) => ({ count: Math.max(0, count + by) }));
  let isHeld = true;
  change(1);
  return () => {
    if (isHeld) change(-1);
    isHeld = false;
  };
}

/** Reopening now would cut off a call, a voice room or a recording. */
export const isBusy = (): boolean => isRealtimeHeld() || useOtaRecording.getState().count > 0;

let running = false;
let lastCheck = 0;

/** Fetches a new update, if it is time to ask again. */
export async function fetchScriptUpdate(): Promise<void> {
  const now = steadyNow();
  if (running || now - lastCheck < PAUSE_MS) return;
  running = true;
  lastCheck = now;
  try {
    await downloadUpdate();
  } catch {
    // the next check tries again
  } finally {
    running = false;
  }
}

interface Moment {
  update: DownloadedUpdate | null;
  /** The update that the user put off. */
  dismissed: string | null;
  isForeground: boolean;
  /** The first segment of the route in front. */
  screen: string | undefined;
  isCalling: boolean;
  recordings: number;
}

/** Whether the user may be asked now to reopen the app. */
export const asksToReopen = (moment: Moment): boolean =>
  moment.update?.isCritical === true &&
  moment.update.id !== moment.dismissed &&
  moment.isForeground &&
  moment.screen !== 'call' &&
  moment.screen !== 'room' &&
  !moment.isCalling &&
  moment.recordings === 0;
