import type { ExpoConfig } from 'expo/config';
import brand from './brand.json';

const config: ExpoConfig = {
  name: brand.name,
  slug: brand.slug,
  version: '1.0.0',
  scheme: brand.slug,
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  icon: brand.logo,
  backgroundColor: brand.colors.bg,
  ios: {
    bundleIdentifier: brand.package,
    supportsTablet: true,
    infoPlist: { ITSAppUsesNonExemptEncryption: false },
  },
  android: {
    package: brand.package,
    adaptiveIcon: { foregroundImage: './assets/icon.png', backgroundColor: brand.colors.accent },
  },
  web: { bundler: 'metro', output: 'single', favicon: brand.logo, name: brand.name },
  plugins: [
    'expo-router',
    'expo-sqlite',
    'expo-secure-store',
    'expo-localization',
    'expo-font',
  ],
  experiments: { typedRoutes: true, reactCompiler: true },
};

export default config;
