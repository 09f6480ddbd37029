import type { StyleProp, ViewStyle } from 'react-native';
import { columns } from '../kit';

/** Texts, fields and buttons one below the other. */
export const form: StyleProp<ViewStyle> = [columns.panel, { gap: 14 }];
