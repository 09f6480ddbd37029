/*
 * Offers the language choice and signing out on a placeholder page for the settings tab. A new
 * language isn't applied here: the choice goes to `askForLanguage`, and the sheet from the same
 * hook is drawn at the end of the page. Signing out asks first and calls `logout` from the
 * dialog's button.
 */
import { languagePreference, languagePreferences, t, tDynamic } from '@/i18n';
import { logout, useStore } from '@/lib/store';
import { Row, Section, showDialog, Steps } from '../kit';
import { NotBuiltYet } from '../shell/NotBuiltYet';
import { useLanguageChange } from './use-language-change';

/**
 * `logout` hangs on the second button, so cancelling changes nothing.
 */
const askToSignOut = () =>
  showDialog(t('settings.signOutSettings'), t('settings.doYouWantToSignOutOnSettings'), [
    { text: t('settings.noSettings'), style: 'cancel' },
    { text: t('settings.signOut'), style: 'destructive', onPress: () => logout() },
  ]);

/** The two settings that nobody can do without, until the settings tab is built. */
export function SettingsUntilBuilt() {
  const me = useStore((state) => state.me);
  // The hook returns the sheet as an element, which has to stay in the tree below for the question
  // to appear.
  const [askForLanguage, languageSheet] = useLanguageChange();
  return (
    <NotBuiltYet segment="settings">
      <Section title={t('settings.language')}>
        <Steps
          values={languagePreferences}
          value={languagePreference}
          label={(one) => tDynamic(`language.${one}`)}
          onChange={(one) => {
            // Picking the language already in use asks nothing.
            if (one !== languagePreference) askForLanguage(one);
          }}
        />
      </Section>
      <Section title={me?.name}>
        <Row
          danger
          chevron={false}
          icon="logout"
          title={t('settings.signOut')}
          onPress={() => void askToSignOut()}
        />
      </Section>
      {languageSheet}
    </NotBuiltYet>
  );
}
