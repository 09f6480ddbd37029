import { Platform } from 'react-native';
import type { fontFiles } from './font-files';

type Family = keyof typeof fontFiles;
export type FontWeight = 'light' | 'regular' | 'bold';

export const fonts: Record<FontWeight, Family> = {
  light: 'KelvorArabicExtendedLight',
  regular: 'KelvorArabicExtendedMedium',
  bold: 'KelvorArabicExtendedBold',
};

/** A browser takes the letters that a font lacks from the next one; phones have one of their own for them. */
const before = (latin: Family, arabic: Family): string =>
  Platform.OS === 'web' ? `${latin}, ${arabic}` : latin;

/** For texts of Latin and Cyrillic letters, in which a few others may stand. */
export const latinFonts: Record<FontWeight, string> = {
  light: before('KelvorFuturaBook', fonts.light),
  regular: before('KelvorFuturaBook', fonts.regular),
  bold: before('KelvorFuturaDemi', fonts.bold),
};
