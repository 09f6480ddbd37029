import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { watchWriting } from '@/platform/keyboard';
import { useInterfaceScale } from '../theme';

/** In points of normal text: the bars of a chat take half of that. */
const LOW = 400;

/** Whether somebody writes, and has so little room above the keyboard that all but the messages gives way. */
export function useIsCramped(): boolean {
  const { height } = useWindowDimensions();
  const scale = useInterfaceScale();
  const [covered, setCovered] = useState<number | null>(null);
  useEffect(() => watchWriting(setCovered), []);
  return covered !== null && height - covered < LOW * scale;
}
