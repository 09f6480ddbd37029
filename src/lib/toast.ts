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
  /** A new object for each notice. */
  notice: Notice | null;
}

/** The notice on screen. It is drawn once, above everything else. */
export const useToast = create<ToastState>()(() => ({ notice: null }));

/** Notices that stay while work is running, latest last. A short notice covers them. */
let lasting: readonly Notice[] = [];
/** Timer that hides a short notice. */
let hiding: ReturnType<typeof setTimeout> | undefined;
let shownAt = 0;

/** Whether a short notice is showing. */
const isShortShown = (): boolean => hiding !== undefined && useToast.getState().notice !== null;

function showLasting(): void {
  const notice = lasting.at(-1) ?? null;
  if (notice && notice !== useToast.getState().notice) announce(notice.text);
  useToast.setState({ notice });
}

function stopTimer(): void {
  clearTimeout(hiding);
  hiding = undefined;
}

/** `news`: the part of it that is new. */
function show(notice: Notice, news = notice): void {
  useToast.setState({ notice });
  shownAt = steadyNow();
  announce(news.text);
  if (news.kind === 'err') haptic('error');
  stopTimer();
  hiding = setTimeout(() => {
    hiding = undefined;
    showLasting();
  }, SHOWN_MS);
}

/** Shows a short notice and replaces the current one. */
export const toast = (text: string, kind: Notice['kind'] = 'ok'): void => show({ text, kind });

/** The last notice of `toastResult`. */
let results: Notice | undefined;

/**
 * Shows how work that belongs to no screen has ended. Several can end at once: a result is added
 * below those that are showing.
 */
export function toastResult(text: string, kind: Notice['kind'] = 'ok'): void {
  const { notice } = useToast.getState();
  const shown = notice === results ? notice : null;
  results = {
    text: shown ? `${shown.text}\n${text}` : text,
    kind: shown?.kind === 'err' ? 'err' : kind,
  };
  show(results, { text, kind });
}

/** Hides a notice early, because what it announced is on screen now. */
export function untoast(text: string): void {
  if (!isShortShown() || useToast.getState().notice?.text !== text) return;
  stopTimer();
  showLasting();
}

/** Shows a notice that no action of the user has caused. An error that is showing keeps its time. */
export function toastUnlessError(text: string): void {
  if (useToast.getState().notice?.kind !== 'err') toast(text);
}

/** Shows a notice unless another one is showing, which may be more specific. */
export function toastUnlessTold(text: string, kind?: Notice['kind']): void {
  if (!isShortShown()) toast(text, kind);
}

/**
 * Shows a notice while the work runs, or until the user leaves the screen. A short notice that is
 * showing comes first.
 */
export async function toastWhile<Answer>(text: string, work: Promise<Answer>): Promise<Answer> {
  const mine: Notice = { text, kind: 'ok' };
  lasting = [...lasting, mine];
  if (!isShortShown()) showLasting();
  try {
    return await work;
  } finally {
    lasting = lasting.filter((notice) => notice !== mine);
    if (useToast.getState().notice === mine) showLasting();
  }
}

/** A notice shown this shortly before navigating is meant for the next screen. */
const ON_THE_WAY_MS = 500;

/**
 * Called when the front screen has changed: hides errors and running work of the last screen.
 * `setOutAt`: when the navigation began, since drawing the new screen takes time.
 */
export function hideLeftNotices(setOutAt = steadyNow()): void {
  const { notice } = useToast.getState();
  const isLeft = !isShortShown() || (notice?.kind === 'err' && notice !== results);
  lasting = [];
  if (!notice || !isLeft || setOutAt - shownAt < ON_THE_WAY_MS) return;
  stopTimer();
  useToast.setState({ notice: null });
}
