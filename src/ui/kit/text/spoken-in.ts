import { Platform } from 'react-native';
import type { SpokenLanguage } from './text-analysis';

const said = (language: SpokenLanguage): object =>
  Platform.OS === 'web' ? { dataSet: { lang: language } } : { accessibilityLanguage: language };

const PROPS = { ar: said('ar'), en: said('en') };

/** Props that tell a screen reader in which language to say a text or a name. */
export const spokenIn = (language: SpokenLanguage | undefined): object | undefined =>
  language && PROPS[language];
