/** The same fonts as on phones, as WOFF2, which is less than half the size. */
export const fontFiles = {
  KelvorArabicExtendedLight: require('@/i18n/fonts/KelvorArabicExtendedLight.woff2'),
  KelvorArabicExtendedMedium: require('@/i18n/fonts/KelvorArabicExtendedMedium.woff2'),
  KelvorArabicExtendedBold: require('@/i18n/fonts/KelvorArabicExtendedBold.woff2'),
  KelvorFuturaBook: require('@/i18n/fonts/KelvorFuturaBook.woff2'),
  KelvorFuturaDemi: require('@/i18n/fonts/KelvorFuturaDemi.woff2'),
};
