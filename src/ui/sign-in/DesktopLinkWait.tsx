/*
 * Waits for one link to be approved, from mounting to unmounting, and shows either the waiting
 * texts or a failure. Both callbacks end in the same `failure` state, and nothing sets it back to
 * null, so the way on from there is the button to the e-mail step. An approval has no callback
 * here: the screen itself does nothing about it.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { awaitApproval, closeLink } from '@/lib/device-link-desktop';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import { Button, Header, SafeScrollView, Screen, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

const EMAIL = '/(auth)/email';

/** Shown on a computer until the phone approves the sign-in by e-mail. */
export function DesktopLinkWait({ id }: { id: string }) {
  const { accent } = useTheme();
  const [failure, setFailure] = useState<string | null>(null);
  useEffect(() => {
    const stop = awaitApproval(id, {
      failed: setFailure,
      // `failed` hands over a text that is ready to show, whereas `lapsed` gives an error that
      // must be put into words first.
      lapsed: (error) => setFailure(errText(error)),
    });
    // Runs on leaving the screen and also when `id` changes, in which case React finishes it
    // before the wait for the new id begins.
    return () => {
      stop();
      closeLink();
    };
  }, [id]);

  return (
    <Screen>
      <Header title={t('deviceLink.approval')} />
      <SafeScrollView contentContainerStyle={styles.content}>
        {failure === null ? (
          <>
            <Txt center>{t('deviceLink.pending')}</Txt>
            <ActivityIndicator color={accent} />
            <Txt center dim={2} style={styles.hint}>
              {t('deviceLink.networkHint')}
            </Txt>
            <Txt center dim={2} style={styles.hint}>
              {t('deviceLink.emailExpires')}
            </Txt>
          </>
        ) : (
          <>
            <Txt center>{failure}</Txt>
            <Button title={t('deviceLink.email')} onPress={() => router.dismissTo(EMAIL)} />
          </>
        )}
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 14,
    padding: 24,
  },
  hint: { maxWidth: 420 },
});
