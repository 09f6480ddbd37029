import type { ViewStyle } from 'react-native';

/** Wide windows show the sign-in as one column in their middle. */
export const column: ViewStyle = { width: '100%', maxWidth: 480, alignSelf: 'center' };

/** Texts, fields and buttons one below the other. */
export const form: ViewStyle = { ...column, gap: 14 };
