const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { cutMainScript } = require('./metro/page-scripts');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'woff2'); // SQLite and the fonts in the page

// Keeps Arabic texts unescaped: as escapes they would take three times the space.
config.transformer.minifierConfig.output.ascii_only = false;

// Modules of react-native-web and Expo that the page replaces with its own from `src/web`, mostly
// for right-to-left layout.
const own = path.join(__dirname, 'src/web');
const swap = {
  'react-native-web/dist/exports/ActivityIndicator/index.js': 'ActivityIndicator.js',
  'react-native-web/dist/exports/createElement/index.js': 'createElement.js',
  'react-native-web/dist/exports/I18nManager/index.js': 'I18nManager.js',
  'react-native-web/dist/exports/Modal/ModalFocusTrap.js': 'ModalFocusTrap.js',
  'react-native-web/dist/exports/StyleSheet/index.js': 'StyleSheet.js',
  'react-native-web/dist/exports/StyleSheet/preprocess.js': 'preprocess.js',
  'react-native-web/dist/exports/ScrollView/ScrollViewBase.js': 'ScrollViewBase.js',
  'react-native-web/dist/exports/TextInput/index.js': 'TextInput.js',
  'react-native-web/dist/modules/useLocale/index.js': 'useLocale.js',
  'expo-image/src/web/ImageWrapper.tsx': 'ImageWrapper.js',
  'expo-sqlite/web/worker.ts': 'storage-worker.js',
  'expo/internal/async-require-module.js': 'async-require.js',
  'expo-router/build/head/ExpoHead.js': 'ExpoHead.js',
};
/**
 * In the page, expo-sqlite gets `expo-modules-core` instead of `expo`: the storage opens before
 * React and the rest have loaded.
 */
const lighterStorage = 'expo in expo-sqlite';

// Library modules that the page never runs, such as development tools and list views. Our own code
// still gets the real module when it imports one.
const unused = [
  'color/index.js',
  'expo/devtools.js',
  'expo-router/build/react-navigation/elements/Header/Header.js',
  'expo-router/build/views/Sitemap.js',
  'expo-sqlite/build/hooks.js',
  'react-native-reanimated/lib/module/component/FlatList.js',
  'react-native-reanimated/lib/module/css/native/index.js',
  'react-native-reanimated/scripts/validate-worklets-version.js',
  'react-native-svg/lib/module/xml.js',
  'react-native-web/dist/exports/CheckBox/index.js',
  'react-native-web/dist/exports/FlatList/index.js',
  'react-native-web/dist/exports/SectionList/index.js',
  'react-native-web/dist/exports/StyleSheet/validate.js',
  'react-native-web/dist/exports/VirtualizedList/index.js',
];
const known = [...Object.keys(swap), ...unused];
const placed = new Set();
const next = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, asked, platform) => {
  const isLighter =
    platform === 'web' &&
    asked === 'expo' &&
    /[\\/]expo-sqlite[\\/]/.test(context.originModulePath);
  if (isLighter) placed.add(lighterStorage);
  const name = isLighter ? 'expo-modules-core' : asked;
  const found = (next ?? context.resolveRequest)(context, name, platform);
  if (platform !== 'web' || found.type !== 'sourceFile') return found;
  if (context.originModulePath.startsWith(own)) return found;
  const end = known.find((one) => found.filePath.endsWith(`/node_modules/${one}`));
  if (!end) return found;
  placed.add(end);
  const isOurs = !context.originModulePath.includes('/node_modules/');
  if (unused.includes(end) && (isOurs || context.dev)) return found;
  return { ...found, filePath: path.join(own, swap[end] ?? 'unused.js') };
};

const write = config.serializer.customSerializer;
config.serializer.customSerializer = async (entry, before, graph, options) => {
  const written = await write(entry, before, graph, options);
  if (graph.transformOptions.platform !== 'web' || !written.artifacts) return written;
  const unplaced = [...known, lighterStorage].filter((one) => !placed.has(one));
  if (unplaced.length > 0) throw new Error(`The page no longer asks for ${unplaced.join(', ')}`);
  const last = options.createModuleId(path.join(__dirname, 'src/ui/shell/libraries.ts'), {
    platform: 'web',
    environment: 'client',
  });
  return { ...written, artifacts: cutMainScript(written.artifacts, last) };
};

// Metro's cached files contain the build settings, so each set of settings needs its own cache.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
    .sort(([a], [b]) => (a < b ? -1 : 1)),
);

module.exports = config;
