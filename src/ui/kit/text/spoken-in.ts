import { Platform } from 'react-native';
import type { Language } from '@/i18n';

const said = (language: Language): object =>
  Platform.OS === 'web' ? { dataSet: { lang: language } } : { accessibilityLanguage: language };

const PROPS = { ar: said('ar'), en: said('en'), es: said('es'), fr: said('fr') };

/** Props that tell screen readers in which language to say a text or a name. */
export const spokenIn = (language: Language | undefined): object | undefined =>
  language && PROPS[language];
