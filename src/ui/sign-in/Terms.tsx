/*
 * Renders the terms and the privacy text as one scrolling page. A table of heading and body pairs
 * is filled when the module loads, and the component maps each pair to a level 2 header with a
 * selectable paragraph below it. The page takes no props and keeps no state.
 */
import { Fragment } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { BRAND } from '@/lib/brand';
import { withContacts } from '@/lib/contact';
import { Header, SafeScrollView, Screen, Txt } from '../kit';

/**
 * Translated once, when this module is first evaluated, so t must be able to answer by then. The
 * order here is the order on the page. Headings must differ from each other, because they serve as
 * React keys. The last two bodies also pass through withContacts.
 */
const SECTIONS: (readonly [heading: string, body: string])[] = [
  [
    t('terms.aboutKelvor'),
    t('terms.letsUsersCreatePublicCommunitiesAsGroupsTerms', { name: BRAND.name }),
  ],
  [t('terms.strictlyProhibitedTerms'), t('terms.sexualContentViolenceOrThreatsBullyingAbuseTerms')],
  [t('terms.reportingAndBlockingTerms'), t('terms.youCanReportAnyMessageUserOrTerms')],
  [
    t('terms.contentFilteringTerms'),
    t('terms.abusiveWordsAreAutomaticallyHiddenBeforeTheyreTerms'),
  ],
  [t('terms.accountAndSessionsTerms'), t('terms.youSignInWithYourEmailAddressTerms')],
  [t('terms.yourDataTerms'), t('terms.weStoreYourEmailAddressNameUsernameTerms')],
  [t('terms.accountVerificationTerms'), t('terms.whenYouRequestAccountVerificationWeReadTerms')],
  [t('terms.ageRequirementTerms'), t('terms.youMustBeAtLeast18YearsTerms')],
  [
    t('settings.deleteAccountPrivacy'),
    withContacts(t('terms.selectDeleteAccountInSettingsOrGoTerms')),
  ],
  [
    t('terms.contactTerms'),
    withContacts(t('terms.forQuestionsOrUrgentReportsContactSupportTerms')),
  ],
];

/**
 * The sections hold plain text without any control to focus, so the scroll view itself has a
 * tabIndex of 0 to be reachable by keyboard.
 */
export function Terms() {
  return (
    <Screen>
      <Header title={t('terms.termsAndPrivacyTerms')} />
      <SafeScrollView tabIndex={0} contentContainerStyle={styles.content}>
        {SECTIONS.map(([heading, body]) => (
          <Fragment key={heading}>
            <Txt
              w="bold"
              size={17}
              accessibilityRole="header"
              aria-level={2}
              style={styles.heading}
            >
              {heading}
            </Txt>
            <Txt dim={2} selectable>
              {body}
            </Txt>
          </Fragment>
        ))}
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 22, paddingBottom: 22 },
  heading: { marginTop: 22, marginBottom: 4 },
});
