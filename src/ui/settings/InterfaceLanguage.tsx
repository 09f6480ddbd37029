/*
 * Lists the languages and hands a new choice to `useLanguageChange`. That hook gives back the
 * awaited value, which marks its row as saving, and a sheet, which is drawn outside the scrolling
 * part.
 */
import { languagePreference, languagePreferences, t, tDynamic } from '@/i18n';
import { Header, Hint, RowChoice, SafeScrollView, Screen, Section } from '../kit';
import { useLanguageChange } from './use-language-change';

/** Chooses the app's language. The app reopens in it. */
export function InterfaceLanguage() {
  const [askFor, awaited, sheet] = useLanguageChange();
  return (
    <Screen>
      <Header title={t('settings.language')} />
      <SafeScrollView>
        <Section>
          <RowChoice
            actsAtOnce
            label={t('settings.language')}
            options={languagePreferences.map((value) => ({
              value,
              title: tDynamic(`language.${value}`),
            }))}
            value={languagePreference}
            isSaving={(value) => value === awaited}
            onChange={(next) => {
              // A press on the language already in use is ignored, so it doesn't ask for a change
              // that would alter nothing.
              if (next !== languagePreference) askFor(next);
            }}
          />
        </Section>
        <Hint>{t('language.restartNotice')}</Hint>
      </SafeScrollView>
      {sheet}
    </Screen>
  );
}
