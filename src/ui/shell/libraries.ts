/* oxlint-disable typescript/no-require-imports -- each loads when its turn comes */
/** The screens' libraries that depend on no setting, in pieces that load equally fast. */
export const libraries: (() => unknown)[] = [
  () => require('react-dom/client'),
  () => require('react-native-web/dist/exports/StyleSheet'),
  () => require('react-native-web/dist/exports/Animated'),
  () => require('react-native'),
  () => require('expo-router/build/renderRootComponent'),
  () => require('expo-router/build/react-navigation/native'),
  () => require('expo-router/build/react-navigation/elements'),
  () => require('expo-router/build/qualified-entry'),
  () => [require('expo-router'), require('../kit/look/icons')],
  () => require('react-native-reanimated'),
  () => require('expo-image'),
];
