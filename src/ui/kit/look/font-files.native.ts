/** The font files by family name. They are loaded before any text is rendered. */
export const fontFiles = {
  KelvorArabicExtendedLight: require('@/i18n/fonts/KelvorArabicExtendedLight.otf'),
  KelvorArabicExtendedMedium: require('@/i18n/fonts/KelvorArabicExtendedMedium.otf'),
  KelvorArabicExtendedBold: require('@/i18n/fonts/KelvorArabicExtendedBold.otf'),
  KelvorFuturaBook: require('@/i18n/fonts/KelvorFuturaBook.ttf'),
  KelvorFuturaDemi: require('@/i18n/fonts/KelvorFuturaDemi.ttf'),
};
