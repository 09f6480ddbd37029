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

/** What is said for as long as something goes on; other notices come before it for their moment. */
let standing: Notice | null = null;
let hiding: ReturnType<typeof setTimeout> | undefined;
let raisedAt = 0;

/** Shows a short notice in place of the one that is showing. */
export function toast(text: string, kind: Notice['kind'] = 'ok'): void {
  useToast.setState({ notice: { text, kind } });
  raisedAt = steadyNow();
  announce(text);
  if (kind === 'err') haptic('error');
  clearTimeout(hiding);
  hiding = setTimeout(() => useToast.setState({ notice: standing }), SHOWN_MS);
}

/** Says so for as long as the work takes, or until the user goes elsewhere. */
export async function toastWhile<Answer>(text: string, work: Promise<Answer>): Promise<Answer> {
  const mine: Notice = { text, kind: 'ok' };
  standing = mine;
  clearTimeout(hiding);
  useToast.setState({ notice: mine });
  announce(text);
  try {
    return await work;
  } finally {
    if (standing === mine) standing = null;
    if (useToast.getState().notice === mine) useToast.setState({ notice: null });
  }
}

/** What is raised together with the way to another screen is meant to be read there. */
const ON_THE_WAY_MS = 500;

/** The screen in front has changed: what went wrong on the last one, or still goes on there, isn't told over this one. */
export function leaveNotices(): void {
  const { notice } = useToast.getState();
  const isLeft = notice === standing || notice?.kind === 'err';
  standing = null;
  if (!notice || !isLeft || steadyNow() - raisedAt < ON_THE_WAY_MS) return;
  clearTimeout(hiding);
  useToast.setState({ notice: null });
}
