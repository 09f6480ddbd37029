import { useState } from 'react';
import { View } from 'react-native';
import { Announced, useLineHeight } from '../kit';
import { useTheme } from '../kit/look/theme';
import { note } from './layout';

interface FieldNoteProps {
  /** '' while nothing is wrong. */
  error: string;
  /** What is going on, where something always will: the note has its room from the beginning. */
  progress?: string | null;
}

/**
 * What is wrong with the field above. Its room stays once it was needed: the buttons below must not jump away from
 * under a finger.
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
