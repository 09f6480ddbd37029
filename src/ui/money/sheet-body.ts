import type { ViewStyle } from 'react-native';

/** The body of a sheet with a form. */
export const sheetBody: ViewStyle = { gap: 12, paddingHorizontal: 16, paddingBottom: 16 };
