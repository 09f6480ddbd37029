import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Announced, Txt } from '../kit';
import { useTheme } from '../theme';
import { note } from './layout';

interface UsernameNoteProps {
  answer: { ok: boolean; reason?: string } | null;
}

/** The rules of a username, or whether the typed one can be had: in their room, so that nothing below it moves. */
export function UsernameNote({ answer }: UsernameNoteProps) {
  const theme = useTheme();
  return (
    <View style={note}>
      <Txt size={13} dim={3} aria-hidden={!!answer} style={{ opacity: answer ? 0 : 1 }}>
        {t('profile.usernameRules')}
      </Txt>
      <View style={StyleSheet.absoluteFill}>
        <Announced size={13} color={answer?.ok ? theme.accent : theme.danger}>
          {answer && verdict(answer)}
        </Announced>
      </View>
    </View>
  );
}

const verdict = ({ ok, reason }: { ok: boolean; reason?: string }): string => {
  if (ok) return t('common.available');
  return reason === 'username_taken' ? t('common.nameTaken') : t('profile.usernameRules');
};
