/** Downloads updates of the app's scripts, and asks the user to reopen the app if critical. */
import { create } from 'zustand';
import { steadyNow } from '@/platform/time';
import { type DownloadedUpdate, downloadUpdate } from '@/platform/updates';
import { isRealtimeHeld } from '../store/live/realtime';

const PAUSE_MS = 1_800_000;

/** The number of voice recordings in progress. */
export const useOtaRecording = create<{ count: number }>()(() => ({ count: 0 }));

/** Prevents reopening until the returned function is called. */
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

/** Whether reopening would cut off a call, a voice room or a recording. */
export const isBusy = (): boolean => isRealtimeHeld() || useOtaRecording.getState().count > 0;

let running = false;
let lastCheck = 0;

/** Downloads a new update, unless the last check was recent. */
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
  /** The id of the update that the user postponed. */
  dismissed: string | null;
  isForeground: boolean;
  /** The first route segment of the front screen. */
  screen: string | undefined;
  isCalling: boolean;
  recordings: number;
}

export const asksToReopen = (moment: Moment): boolean =>
  moment.update?.isCritical === true &&
  moment.update.id !== moment.dismissed &&
  moment.isForeground &&
  moment.screen !== 'call' &&
  moment.screen !== 'room' &&
  !moment.isCalling &&
  moment.recordings === 0;
