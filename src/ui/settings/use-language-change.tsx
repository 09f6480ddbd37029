import { type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import {
  changeLanguage,
  type Language,
  languageForPreference,
  type LanguagePreference,
  t,
  translateForLanguage,
} from '@/i18n';
import { loadTexts } from '@/i18n/texts';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { canReload } from '@/platform/reload';
import { Button, Sheet, spokenIn, Txt, useNamedChange } from '../kit';

/** Throws without a connection, which the app needs to reopen. */
async function checkLine(): Promise<void> {
  if (!(await canReload())) throw new ApiError(0, 'offline');
}

/**
 * Asks before the app reopens in another language, with texts in that language. The caller renders
 * `sheet`. `awaited` is the choice whose texts are loading.
 */
export function useLanguageChange(): [
  ask: (choice: LanguagePreference) => void,
  awaited: string | null,
  sheet: ReactNode,
] {
  const [awaited, prepare] = useNamedChange();
  const [choice, setChoice] = useState<LanguagePreference | null>(null);
  const [isBusy, setIsBusy] = useState(false);

  const ask = (next: LanguagePreference) => {
    const getWords = async () => {
      const texts = loadTexts(languageForPreference(next));
      await checkLine();
      await texts;
    };
    void prepare(next, getWords, { done: () => setChoice(next) });
  };
  const close = () => setChoice(null);
  const confirm = async (next: LanguagePreference) => {
    setIsBusy(true);
    try {
      await changeLanguage(next);
    } catch {
      setIsBusy(false);
      close();
      checkLine().then(
        () => toast(t('language.restartFailed'), 'err'),
        (error: unknown) => toast(errText(error), 'err'),
      );
    }
  };
  const sheet = (
    <Sheet
      open={choice !== null}
      onClose={close}
      locked={isBusy}
      accessibilityLabel={t('settings.language')}
      bodyStyle={styles.body}
      footer={
        choice && (
          <Choices
            language={languageForPreference(choice)}
            isBusy={isBusy}
            onConfirm={() => void confirm(choice)}
            onCancel={close}
          />
        )
      }
    >
      {choice && <Question language={languageForPreference(choice)} />}
    </Sheet>
  );
  return [ask, awaited, sheet];
}

const Question = ({ language }: { language: Language }) => (
  <>
    <Txt w="bold" size={19} center accessibilityRole="header" {...spokenIn(language)}>
      {translateForLanguage(language, 'settings.language')}
    </Txt>
    <Txt center {...spokenIn(language)}>
      {translateForLanguage(language, 'language.restartNotice')}
    </Txt>
  </>
);

interface ChoicesProps {
  language: Language;
  isBusy: boolean;
  onConfirm: () => void;
  onCancel: () => void;
}

const Choices = ({ language, isBusy, onConfirm, onCancel }: ChoicesProps) => (
  <>
    <Button
      {...spokenIn(language)}
      title={translateForLanguage(language, 'language.confirmChange')}
      onPress={onConfirm}
      loading={isBusy}
    />
    <Button
      {...spokenIn(language)}
      kind="secondary"
      title={translateForLanguage(language, 'common.cancel')}
      onPress={onCancel}
      disabled={isBusy}
    />
  </>
);

const styles = StyleSheet.create({ body: { paddingHorizontal: 22, paddingBottom: 14, gap: 8 } });
