/* oxlint-disable typescript/no-require-imports -- each loads when its turn comes */
export const libraries: (() => unknown)[] = [
  () => require('expo-router/build/qualified-entry'),
  () => [require('expo-router'), require('../kit/look/icons')],
  () => require('react-native-reanimated'),
  () => [require('react-native-gesture-handler'), require('react-native-keyboard-controller')],
];
