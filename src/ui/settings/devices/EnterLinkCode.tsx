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

/** With blanks or dashes, however it was typed. */
const isComplete = (code: string): boolean => code.replace(/[\s-]/g, '').length === 8;

/** A code works once, and for wrong ones one has to wait. The device that it leads to asks for approval from then on. */
const resolveCode = (code: string) =>
  once(
    'POST /me/device-link-code',
    { body: { code } },
    addition(
      'link code',
      async () => (await ask('GET /me/device-links')).requests,
      () => true, // whichever it is, it is shown before anybody approves it
    ),
  );

/** The code that another device shows tells the server which one is meant. */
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
