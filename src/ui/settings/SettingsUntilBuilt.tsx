import { changeLanguage, languagePreference, languagePreferences, t, tDynamic } from '@/i18n';
import { logout, useStore } from '@/lib/store';
import { Row, Section, Steps, toast } from '@/ui/kit';
import { NotBuiltYet } from '@/ui/shell/NotBuiltYet';

/** The two settings that nobody can do without, until the settings tab is built. */
export function SettingsUntilBuilt() {
  const me = useStore((state) => state.me);
  return (
    <NotBuiltYet segment="settings">
      <Section title={t('settings.language')}>
        <Steps
          values={languagePreferences}
          value={languagePreference}
          label={(one) => tDynamic(`language.${one}`)}
          onChange={(one) => {
            changeLanguage(one).catch(() => toast(t('language.restartFailed'), 'err'));
          }}
        />
      </Section>
      <Section title={me?.name}>
        <Row
          danger
          chevron={false}
          icon="logout"
          title={t('settings.signOut')}
          onPress={() => void logout()}
        />
      </Section>
    </NotBuiltYet>
  );
}
