/*
 * Offers two ways to sign in on a computer: a code to type on the phone, or e-mail. `useLinkCode`
 * drives the screen through the `kind` it returns, which decides between the spinner, the code and
 * the failure text, while the e-mail button stays in all of them. A new attempt doesn't reset that
 * hook; it mounts the inner component afresh under another key.
 */
import { useCallback, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { Button, SafeScrollView, Screen, Txt } from '../kit';
import { BRAND, useTheme } from '../kit/look/theme';
import { TermsLink } from './TermsLink';
import { useLinkCode } from './use-link-code';

/** Signs a computer in: shows a code for its user to type on the phone. */
export function DesktopDeviceSignIn() {
  // The number has no meaning except as a key. Going from 0 to 1 makes React drop the old attempt
  // with the state and effects of its hooks and mount a new one.
  const [attempt, setAttempt] = useState(0);
  // The update works from the last value and needs no dependencies, so the function stays the same
  // in every render and can't set off effects that depend on it.
  const retry = useCallback(() => setAttempt((last) => last + 1), []);
  return <DesktopSignInAttempt key={attempt} retry={retry} />;
}

/**
 * `retry` goes to the hook as well as to the button, so a new attempt can start without a press.
 * When `kind` is 'off' just the e-mail button and the terms remain, and the button's title changes
 * to match. It steps back to the secondary look while a code is shown.
 */
function DesktopSignInAttempt({ retry }: { retry: () => void }) {
  const { accent } = useTheme();
  const { top } = useSafeAreaInsets();
  const link = useLinkCode(retry);
  return (
    <Screen>
      <SafeScrollView contentContainerStyle={[styles.content, { paddingTop: top + 24 }]}>
        <Txt w="bold" size={34} center accessibilityRole="header" aria-level={1}>
          {BRAND.name}
        </Txt>
        {link.kind === 'failed' && (
          <>
            <Txt center>{link.text}</Txt>
            <Button kind="secondary" title={t('deviceLink.newCode')} onPress={retry} />
          </>
        )}
        {link.kind === 'ready' && <CodeToType code={link.code} />}
        {link.kind === 'asking' && <ActivityIndicator color={accent} />}
        <Button
          kind={link.kind === 'ready' ? 'secondary' : 'primary'}
          title={
            link.kind === 'off' ? t('welcome.continueWithEmailWelcome') : t('deviceLink.email')
          }
          onPress={() => router.push('/(auth)/email')}
        />
        <TermsLink size={13} />
      </SafeScrollView>
    </Screen>
  );
}

/**
 * The label puts words before the code, since a screen reader would otherwise read out bare
 * characters.
 */
function CodeToType({ code }: { code: string }) {
  const { surface } = useTheme();
  return (
    <>
      <View style={[styles.code, { backgroundColor: surface }]}>
        <Txt
          w="bold"
          size={34}
          center
          selectable
          accessibilityLabel={`${t('deviceLink.codeLabel')} ${code}`}
          style={styles.data}
        >
          {code}
        </Txt>
      </View>
      <Txt center style={styles.hint}>
        {t('deviceLink.desktopHint')}
      </Txt>
      <Txt center dim={2} style={styles.hint}>
        {t('deviceLink.expires')}
      </Txt>
      <Txt center dim={2} style={styles.hint}>
        {t('deviceLink.networkHint')}
      </Txt>
    </>
  );
}

/**
 * `data` keeps the code's characters in left-to-right order in an Arabic interface. `flexGrow`
 * centres short content in the window, yet lets longer content scroll.
 */
const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 18,
    padding: 24,
  },
  code: { paddingHorizontal: 24, paddingVertical: 16, borderRadius: 14 },
  data: { writingDirection: 'ltr' },
  hint: { maxWidth: 420 },
});
