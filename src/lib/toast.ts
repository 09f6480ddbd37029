import { create } from 'zustand';
import { announce } from '@/platform/announce';
import { haptic } from '@/platform/haptics';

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

let hiding: ReturnType<typeof setTimeout> | undefined;

/** Shows a short notice in place of the one that is showing. */
export function toast(text: string, kind: Notice['kind'] = 'ok'): void {
  useToast.setState({ notice: { text, kind } });
  announce(text);
  if (kind === 'err') haptic('error');
  clearTimeout(hiding);
  hiding = setTimeout(() => useToast.setState({ notice: null }), SHOWN_MS);
}
