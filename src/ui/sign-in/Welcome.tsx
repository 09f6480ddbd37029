/*
 * Lays out the brand, a sample conversation, the sign-out notice and the ways to sign in, all in
 * one scroll view. The notice renders nothing without a known reason, so the buttons then follow
 * the conversation directly.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { columns, Screen, Txt, useButtonsBelowNotices } from '../kit';
import { BRAND } from '../kit/look/theme';
import { Appear } from './Appear';
import { BrandMark } from './BrandMark';
import { SampleConversation } from './SampleConversation';
import { SignOutNotice } from './SignOutNotice';
import { TermsLink } from './TermsLink';
import { WaysIn } from './WaysIn';

/**
 * Space below the content, on top of the bottom inset. The padding and useButtonsBelowNotices must
 * get the same number.
 */
const END = 20;

/** The first screen for signed-out users. */
export function Welcome() {
  // The insets are part of the scrolled content's padding: with a top inset of 47, the content
  // starts at 71.
  const { top, bottom } = useSafeAreaInsets();
  // The result is the layout handler of the view around the buttons and the terms. What moves out
  // of that view is no longer measured.
  const measureButtons = useButtonsBelowNotices(END); // a notice may recommend one of them
  return (
    <Screen>
      <ScrollView
        contentContainerStyle={[
          columns.panel,
          styles.content,
          { paddingTop: top + 24, paddingBottom: bottom + END },
        ]}
      >
        <Appear>
          <BrandMark />
          <Txt w="bold" size={34} accessibilityRole="header" aria-level={1} style={styles.name}>
            {BRAND.name}
          </Txt>
          <Txt dim={2} size={18}>
            {t('welcome.tagline')}
          </Txt>
        </Appear>
        <SampleConversation />
        <SignOutNotice />
        <View onLayout={measureButtons}>
          <WaysIn />
          <Appear style={styles.terms}>
            <Txt dim={3} size={12.5} center>
              {t('welcome.byContinuingYouAgreeToTheTermsWelcome')}
            </Txt>
            <TermsLink />
          </Appear>
        </View>
      </ScrollView>
    </Screen>
  );
}

/**
 * flexGrow lets short content fill the screen, while longer content still scrolls.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: 22 },
  name: { marginTop: 18 },
  terms: { marginTop: 12 },
});
