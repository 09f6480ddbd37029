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
import { Button, Sheet, spokenIn, Txt } from '../kit';

/** Whether the app could reopen now; if not, it says so. */
async function mayReopen(): Promise<boolean> {
  const may = await canReload();
  if (!may) toast(errText(new ApiError(0, 'offline')), 'err');
  return may;
}

/** Asks before the app reopens in another language, in the words of that language. The sheet is to be drawn. */
export function useLanguageChange(): [ask: (choice: LanguagePreference) => void, sheet: ReactNode] {
  const [choice, setChoice] = useState<LanguagePreference | null>(null);
  const [isBusy, setIsBusy] = useState(false);

  const ask = async (next: LanguagePreference) => {
    if (!(await mayReopen())) return;
    await loadTexts(languageForPreference(next));
    setChoice(next);
  };
  const close = () => setChoice(null);
  const confirm = async (next: LanguagePreference) => {
    setIsBusy(true);
    try {
      await changeLanguage(next);
    } catch {
      setIsBusy(false);
      close();
      if (await mayReopen()) toast(t('language.restartFailed'), 'err');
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
  return [(next) => void ask(next), sheet];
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
