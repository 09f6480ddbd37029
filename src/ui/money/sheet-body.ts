import type { ViewStyle } from 'react-native';

/** A form in a sheet. */
export const sheetBody: ViewStyle = { gap: 12, paddingHorizontal: 16, paddingBottom: 16 };
