import { t } from '@/i18n';
import { Announced, Txt } from '../kit';
import { useTheme } from '../theme';

interface UsernameNoteProps {
  answer: { ok: boolean; reason?: string } | null;
}

/** The rules of a username, or whether the typed one can be had. */
export function UsernameNote({ answer }: UsernameNoteProps) {
  const theme = useTheme();
  return (
    <>
      {!answer && (
        <Txt size={13} dim={3}>
          {t('profile.usernameRules')}
        </Txt>
      )}
      <Announced size={13} color={answer?.ok ? theme.accent : theme.danger}>
        {answer && verdict(answer)}
      </Announced>
    </>
  );
}

const verdict = ({ ok, reason }: { ok: boolean; reason?: string }): string => {
  if (ok) return t('common.available');
  return reason === 'username_taken' ? t('common.nameTaken') : t('profile.usernameRules');
};
