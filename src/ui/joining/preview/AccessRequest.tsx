/*
 * Takes an optional note and hands it to onSend. The note lives here as local state, and sending
 * doesn't clear it, so it is still there if the request fails and the form stays mounted.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Button, Input, Txt } from '../../kit';

const LONGEST_NOTE = 300;

interface AccessRequestProps {
  isBusy: boolean;
  /**
   * Receives the note exactly as typed, untrimmed and possibly empty, since the button doesn't
   * require any text.
   */
  onSend: (note: string) => void;
}

/** Asks the owner for access, with a note. */
export function AccessRequest({ isBusy, onSend }: AccessRequestProps) {
  const [note, setNote] = useState('');
  return (
    <View style={styles.request}>
      <Txt size={13.5} dim={2}>
        {t('emailAccounts.requestAccessHelp')}
      </Txt>
      <Input
        multiline
        value={note}
        onChangeText={setNote}
        placeholder={t('group.messageToTheCommunityOwnerOptionalId')}
        maxLength={LONGEST_NOTE}
        style={styles.note}
      />
      <Button
        kind="secondary"
        title={t('group.requestAccessId')}
        loading={isBusy}
        onPress={() => onSend(note)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  request: { gap: 10 },
  note: { minHeight: 96, textAlignVertical: 'top' },
});
