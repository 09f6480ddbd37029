import type { ReactNode } from 'react';
import { View } from 'react-native';
import { columns } from './columns';

/** For a list's row, header or footer: their own frames are as wide as the window. */
export const TextColumn = ({ children }: { children: ReactNode }) => (
  <View>
    <View style={columns.text}>{children}</View>
  </View>
);
