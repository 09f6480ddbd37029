import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { create } from 'zustand';
import { watchWriting } from '@/platform/keyboard';
import { useInterfaceScale } from '../kit/look/theme';

/** In points at normal text size; a chat's bars take half of it. */
const LOW = 400;

/** Height of the panel shown in place of the keyboard; null if there is none. */
const useStandIn = create<{ height: number | null }>(() => ({ height: null }));

/** The keyboard opens a little after the panel has closed. Hidden bars stay hidden until then. */
const HANDOVER_MS = 500;
let leaving: ReturnType<typeof setTimeout> | undefined;

/** Reports a panel in place of the keyboard. Returns its cleanup. */
export function takeKeyboardPlace(height: number): () => void {
  clearTimeout(leaving);
  useStandIn.setState({ height });
  return () => {
    leaving = setTimeout(() => useStandIn.setState({ height: null }), HANDOVER_MS);
  };
}

/** Whether the user writes with so little room above the keyboard that the bars have to hide. */
export function useIsCramped(): boolean {
  const { height } = useWindowDimensions();
  const scale = useInterfaceScale();
  const [covered, setCovered] = useState<number | null>(null);
  useEffect(() => watchWriting(setCovered), []);
  const taken = useStandIn((standIn) => standIn.height) ?? covered;
  return taken !== null && height - taken < LOW * scale;
}
