import { useState } from 'react';
import { View } from 'react-native';
import { Announced, useLineHeight } from '../kit';
import { useTheme } from '../kit/look/theme';
import { note } from './layout';

interface FieldNoteProps {
  /** '' without an error. */
  error: string;
  /** What is going on. If it is passed, even as null, the note takes its space from the start. */
  progress?: string | null;
}

/**
 * The error of the field above. It keeps its space once it has appeared, so that the buttons below
 * don't jump away from under a finger.
 */
export function FieldNote({ error, progress }: FieldNoteProps) {
  const { danger } = useTheme();
  const line = useLineHeight(15);
  const [height, setHeight] = useState(progress === undefined ? 0 : line);
  if (error === '' && height === 0) return null;
  const center = progress !== undefined;
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => setHeight(layout.height)}
      style={[note, { minHeight: height }]}
    >
      <Announced center={center} color={danger}>
        {error}
      </Announced>
      <Announced center={center} dim={2}>
        {progress ?? null}
      </Announced>
    </View>
  );
}
