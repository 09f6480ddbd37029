import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { addition } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { errText } from '@/lib/error-texts';
import { useFeature } from '@/lib/features';
import { router } from '@/lib/navigation';
import { screenOf } from '@/lib/screens';
import {
  Announced,
  Button,
  Header,
  Input,
  SafeKeyboardScrollView,
  Screen,
  Txt,
  useChange,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { LinkingOff } from './LinkingOff';

/** The code may be typed with spaces or dashes. */
const isComplete = (code: string): boolean => code.replace(/[\s-]/g, '').length === 8;

/**
 * A code works once, and wrong ones lead to a waiting time. So after a lost answer, the device is
 * looked up among the requests.
 */
const resolveCode = (code: string) =>
  once(
    'POST /me/device-link-code',
    { body: { code } },
    addition(
      'link code',
      async () => (await ask('GET /me/device-links')).requests,
      () => true, // any new request: the user sees it before approving
    ),
  );

/** The user types the code that another device shows, to link that device. */
export function EnterLinkCode() {
  const theme = useTheme();
  const isOn = useFeature('device_linking');
  const [code, setCode] = useState('');
  const [failure, setFailure] = useState<string | null>(null);
  const [isBusy, change] = useChange();
  if (!isOn) return <LinkingOff title={t('deviceLink.enter')} />;

  const submit = () => {
    if (!isComplete(code) || isBusy) return;
    setFailure(null);
    void change(() => resolveCode(code), {
      done: ({ id }, stays) =>
        router.run((bound) => bound.replace(screenOf('device-link', id)), stays),
      failed: (error) => setFailure(errText(error)),
    });
  };
  return (
    <Screen>
      <Header title={t('deviceLink.enter')} />
      <SafeKeyboardScrollView bottomOffset={80} contentContainerStyle={styles.content}>
        <Txt dim={2}>{t('deviceLink.codeHint')}</Txt>
        <Input
          ltr
          code
          autoFocus
          autoCapitalize="characters"
          accessibilityLabel={t('deviceLink.codeLabel')}
          placeholder="XXXX-XXXX"
          maxLength={12}
          returnKeyType="go"
          readOnly={isBusy}
          value={code}
          onChangeText={(text) => {
            setCode(text.toUpperCase());
            setFailure(null);
          }}
          onSubmitEditing={submit}
          style={styles.code}
        />
        <Button
          title={t('deviceLink.enter')}
          disabled={!isComplete(code)}
          loading={isBusy}
          onPress={submit}
        />
        <Announced center color={theme.danger}>
          {failure}
        </Announced>
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  content: { padding: 16, gap: 16 },
  code: { textAlign: 'center', fontSize: 22, letterSpacing: 2 },
});
