import { t } from '@/i18n';
import { Announced, Txt } from '../kit';
import { useTheme } from '../theme';
import { note } from './layout';

interface UsernameNoteProps {
  answer: { ok: boolean; reason?: string } | null;
}

/** The rules of a username, or whether the typed one can be had. */
export function UsernameNote({ answer }: UsernameNoteProps) {
  const theme = useTheme();
  return (
    <>
      {!answer && (
        <Txt size={13} dim={3} style={note}>
          {t('profile.usernameRules')}
        </Txt>
      )}
      <Announced size={13} color={answer?.ok ? theme.accent : theme.danger} style={note}>
        {answer && verdict(answer)}
      </Announced>
    </>
  );
}

const verdict = ({ ok, reason }: { ok: boolean; reason?: string }): string => {
  if (ok) return t('common.available');
  return reason === 'username_taken' ? t('common.nameTaken') : t('profile.usernameRules');
};
