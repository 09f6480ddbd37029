import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { create } from 'zustand';
import { watchWriting } from '@/platform/keyboard';
import { useInterfaceScale } from '../kit/look/theme';

/** In points of normal text: the bars of a chat take half of that. */
const LOW = 400;

/** The height of what stands in the keyboard's place; null while nothing does. */
const useStandIn = create<{ height: number | null }>(() => ({ height: null }));

/** A keyboard comes a little after its place was left. Until then nothing returns that would have to go again. */
const HANDOVER_MS = 500;
let leaving: ReturnType<typeof setTimeout> | undefined;

/** Takes as much room as a keyboard does. What it gives back ends that. */
export function takeKeyboardPlace(height: number): () => void {
  clearTimeout(leaving);
  useStandIn.setState({ height });
  return () => {
    leaving = setTimeout(() => useStandIn.setState({ height: null }), HANDOVER_MS);
  };
}

/** Whether somebody writes, and has so little room above the keyboard that all but the messages gives way. */
export function useIsCramped(): boolean {
  const { height } = useWindowDimensions();
  const scale = useInterfaceScale();
  const [covered, setCovered] = useState<number | null>(null);
  useEffect(() => watchWriting(setCovered), []);
  const taken = useStandIn((standIn) => standIn.height) ?? covered;
  return taken !== null && height - taken < LOW * scale;
}
