/*
 * Keeps a draft and sends it to the room's chat from either the keyboard's send key or the button.
 * Both use the same `send`, which trims the draft and then empties the field. Users who are banned
 * from writing get no field at all.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';
import { sendText } from '@/lib/store';
import { columns, DigitInput, IconButton } from '../kit';
import { useTheme } from '../kit/look/theme';

interface RoomInputProps {
  chat: ChatRecord;
  /**
   * Runs when the field gains focus, so the parent can respond to it.
   */
  onFocus: () => void;
}

/** The field that writes into the room's chat. */
export function RoomInput({ chat, onFocus }: RoomInputProps) {
  const theme = useTheme();
  const [draft, setDraft] = useState('');
  // Has to stay below the hooks: React needs the same hooks on every render, and the ban can
  // change while the room is open.
  if (chat.write_banned) return null;
  const send = () => {
    const text = draft.trim();
    // The button is disabled for a blank draft but the keyboard's key isn't, so this check is
    // needed. A draft of spaces is cleared without being sent.
    if (text) sendText(chat.id, text);
    setDraft('');
  };
  return (
    <View style={[columns.text, styles.row]}>
      <DigitInput
        autoComplete="off"
        value={draft}
        onChangeText={setDraft}
        onFocus={onFocus}
        placeholder={t('room.writeInChatId')}
        placeholderTextColor={theme.dark ? theme.ink2 : theme.ink3}
        accessibilityLabel={t('room.writeInChatId')}
        maxLength={4_000}
        returnKeyType="send"
        submitBehavior="submit"
        onSubmitEditing={send}
        style={[styles.field, { backgroundColor: theme.surface2, color: theme.ink }]}
      />
      <IconButton
        icon="send"
        label={t('privateRequests.sendMessage')}
        color={theme.accent}
        disabled={!draft.trim()}
        onPress={send}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingStart: 12, paddingTop: 8 },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    borderRadius: 22,
    paddingHorizontal: 16,
    fontSize: 15,
  },
});
