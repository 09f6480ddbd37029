import { Platform } from 'react-native';
import type { fontFiles } from './font-files';

type Family = keyof typeof fontFiles;
export type FontWeight = 'light' | 'regular' | 'bold';

export const fonts: Record<FontWeight, Family> = {
  light: 'KelvorArabicExtendedLight',
  regular: 'KelvorArabicExtendedMedium',
  bold: 'KelvorArabicExtendedBold',
};

/** Browsers take missing letters from the next family. Phones have a fallback of their own. */
const before = (latin: Family, arabic: Family): string =>
  Platform.OS === 'web' ? `${latin}, ${arabic}` : latin;

/** For Latin and Cyrillic texts, which may contain a few other letters. */
export const latinFonts: Record<FontWeight, string> = {
  light: before('KelvorFuturaBook', fonts.light),
  regular: before('KelvorFuturaBook', fonts.regular),
  bold: before('KelvorFuturaDemi', fonts.bold),
};
