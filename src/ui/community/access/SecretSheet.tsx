/*
 * Shows one secret with a note in the warning colour, and copies it from the button below or by a
 * press on the value. The sheet has no state of its own: it is open as long as the caller passes a
 * secret, so `onClose` must clear it there.
 */
import { StyleSheet } from 'react-native';
import { dataDirection, isRTL, t, type TextKey } from '@/i18n';
import { copyOut } from '@/lib/share/links';
import { Button, Press, Sheet, SheetTitle, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

/** A secret that the server sends only once. Nothing stores it but the open sheet. */
export interface Secret {
  /**
   * The title and the note are translation keys, looked up when the sheet renders. Only `value` is
   * shown and copied as it is.
   */
  title: TextKey;
  note: TextKey;
  value: string;
}

export function SecretSheet({ secret, onClose }: { secret: Secret | null; onClose: () => void }) {
  const theme = useTheme();
  const copy = () => {
    // The button is there even without a secret, so a press then must do nothing.
    if (secret) void copyOut(secret.value);
  };
  return (
    <Sheet
      open={secret !== null}
      onClose={onClose}
      accessibilityLabel={secret ? t(secret.title) : undefined}
      bodyStyle={styles.body}
      footer={<Button icon="copy" title={t('chatErgonomics.copy')} onPress={copy} />}
    >
      {secret && (
        <>
          <SheetTitle>{t(secret.title)}</SheetTitle>
          <Txt color={theme.danger}>{t(secret.note)}</Txt>
          <Press
            accessibilityHint={t('chatErgonomics.copy')}
            onPress={copy}
            style={[styles.box, { backgroundColor: theme.surface2 }]}
          >
            <Txt selectable cacheText={false} style={styles.value}>
              {secret.value}
            </Txt>
          </Press>
        </>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
  box: { padding: 14, borderRadius: radius.m },
  /** On the left in every language: phones swap the sides in a right-to-left layout. */
  value: { textAlign: isRTL ? 'right' : 'left', writingDirection: dataDirection },
});
