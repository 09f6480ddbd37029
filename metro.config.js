const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { cutMainScript } = require('./metro/page-scripts');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'woff2'); // SQLite and the fonts in the page

// Arabic texts as they are: escaped they would take three times the room.
config.transformer.minifierConfig.output.ascii_only = false;

// The page lays out right-to-left as phones do, and more: some modules of react-native-web and of Expo get our own in
// their place.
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
  'expo-sqlite/web/worker.ts': 'storage-thread.js',
  'expo/internal/async-require-module.js': 'async-require.js',
  'expo-router/build/head/ExpoHead.js': 'ExpoHead.js',
};
/** The page opens its storage first: SQLite gets what it uses of Expo, and not React and all the rest before it. */
const lighterStorage = 'expo in expo-sqlite';

// What libraries bring along and the page never runs: tools for development, and the bars and lists that the app draws
// otherwise. Our own code gets what it asks for by name.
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

// Build settings are written into the files that Metro keeps: other settings need other files.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
    .sort(([a], [b]) => (a < b ? -1 : 1)),
);

module.exports = config;
