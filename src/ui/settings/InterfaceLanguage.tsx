import { languagePreference, languagePreferences, t, tDynamic } from '@/i18n';
import { ChoiceRow, Header, Hint, SafeScrollView, Screen, Section } from '../kit';
import { useLanguageChange } from './use-language-change';

/** The device's language, or another. The app reopens in it. */
export function InterfaceLanguage() {
  const [askFor, sheet] = useLanguageChange();
  return (
    <Screen>
      <Header title={t('settings.language')} />
      <SafeScrollView>
        <Section>
          {languagePreferences.map((one) => (
            <ChoiceRow
              key={one}
              title={tDynamic(`language.${one}`)}
              isChosen={one === languagePreference}
              onChoose={() => askFor(one)}
            />
          ))}
        </Section>
        <Hint>{t('language.restartNotice')}</Hint>
      </SafeScrollView>
      {sheet}
    </Screen>
  );
}
