import { useState } from 'react';
import { View } from 'react-native';
import { Announced } from '../kit';
import { useTheme } from '../theme';
import { note } from './layout';

interface FieldNoteProps {
  /** '' while nothing is wrong. */
  error: string;
  center?: boolean;
}

/**
 * What is wrong with the field above. Its room stays once it was needed: the button below, pressed again, must not
 * jump.
 */
export function FieldNote({ error, center }: FieldNoteProps) {
  const { danger } = useTheme();
  const [height, setHeight] = useState(0);
  if (error === '' && height === 0) return null;
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => setHeight(layout.height)}
      style={[note, { minHeight: height }]}
    >
      <Announced center={center} color={danger}>
        {error}
      </Announced>
    </View>
  );
}
