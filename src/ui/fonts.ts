/** The font files by family name, to be loaded before anything is written with them. */
export const fontFiles = {
  KelvorArabicExtendedLight: require('@/i18n/fonts/KelvorArabicExtendedLight.otf'),
  KelvorArabicExtendedMedium: require('@/i18n/fonts/KelvorArabicExtendedMedium.otf'),
  KelvorArabicExtendedBold: require('@/i18n/fonts/KelvorArabicExtendedBold.otf'),
  KelvorFuturaBook: require('@/i18n/fonts/KelvorFuturaBook.ttf'),
  KelvorFuturaDemi: require('@/i18n/fonts/KelvorFuturaDemi.ttf'),
};

type Family = keyof typeof fontFiles;
export type FontWeight = 'light' | 'regular' | 'bold';

export const fonts: Record<FontWeight, Family> = {
  light: 'KelvorArabicExtendedLight',
  regular: 'KelvorArabicExtendedMedium',
  bold: 'KelvorArabicExtendedBold',
};

/** For texts of Latin and Cyrillic letters and digits alone. */
export const latinFonts: Record<FontWeight, Family> = {
  light: 'KelvorFuturaBook',
  regular: 'KelvorFuturaBook',
  bold: 'KelvorFuturaDemi',
};
