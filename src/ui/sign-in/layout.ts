import type { StyleProp, ViewStyle } from 'react-native';
import { columns } from '../kit';

/** Texts, fields and buttons one below the other. */
export const form: StyleProp<ViewStyle> = [columns.panel, { gap: 14 }];

/** For a note about the field above it: nearer to that than to what follows. */
export const note = { marginTop: -8, marginBottom: 4 };
