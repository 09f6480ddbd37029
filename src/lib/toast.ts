import { create } from 'zustand';
import { announce } from '@/platform/announce';
import { haptic } from '@/platform/haptics';
import { steadyNow } from '@/platform/time';

export interface Notice {
  text: string;
  kind: 'ok' | 'err';
}

const SHOWN_MS = 2_800;

interface ToastState {
  /** A new object each time one is raised. */
  notice: Notice | null;
}

/** The notice on the screen. The interface draws it once, above everything. */
export const useToast = create<ToastState>()(() => ({ notice: null }));

/** What is said for as long as something goes on, the latest last; other notices come before it for their moment. */
let standing: readonly Notice[] = [];
/** Ends the time of a notice. */
let hiding: ReturnType<typeof setTimeout> | undefined;
let raisedAt = 0;

const hasItsTime = (): boolean => hiding !== undefined && useToast.getState().notice !== null;

function showStanding(): void {
  const notice = standing.at(-1) ?? null;
  if (notice && notice !== useToast.getState().notice) announce(notice.text);
  useToast.setState({ notice });
}

function endTime(): void {
  clearTimeout(hiding);
  hiding = undefined;
}

/** Shows a short notice in place of the one that is showing. */
export function toast(text: string, kind: Notice['kind'] = 'ok'): void {
  useToast.setState({ notice: { text, kind } });
  raisedAt = steadyNow();
  announce(text);
  if (kind === 'err') haptic('error');
  endTime();
  hiding = setTimeout(() => {
    hiding = undefined;
    showStanding();
  }, SHOWN_MS);
}

/** Takes a notice back before its time: what it told of is on the screen now. */
export function untoast(text: string): void {
  if (!hasItsTime() || useToast.getState().notice?.text !== text) return;
  endTime();
  showStanding();
}

/** For what somebody else may have said in better words by now. */
export function toastUnlessTold(text: string, kind?: Notice['kind']): void {
  if (!hasItsTime()) toast(text, kind);
}

/** Says so for as long as the work takes, or until the user goes elsewhere. A notice that is showing has its time first. */
export async function toastWhile<Answer>(text: string, work: Promise<Answer>): Promise<Answer> {
  const mine: Notice = { text, kind: 'ok' };
  standing = [...standing, mine];
  if (!hasItsTime()) showStanding();
  try {
    return await work;
  } finally {
    standing = standing.filter((notice) => notice !== mine);
    if (useToast.getState().notice === mine) showStanding();
  }
}

/** What is raised together with the way to another screen is meant to be read there. */
const ON_THE_WAY_MS = 500;

/**
 * The screen in front has changed: what went wrong on the last one, or still goes on there, isn't told over this one.
 * `setOutAt`: when the way there began, as drawing it takes its time.
 */
export function leaveNotices(setOutAt = steadyNow()): void {
  const { notice } = useToast.getState();
  const isLeft = !hasItsTime() || notice?.kind === 'err';
  standing = [];
  if (!notice || !isLeft || setOutAt - raisedAt < ON_THE_WAY_MS) return;
  endTime();
  useToast.setState({ notice: null });
}
