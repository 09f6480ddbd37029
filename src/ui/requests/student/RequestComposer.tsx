/*
 * Takes the member's text and hands it, trimmed, to onSend, from the button or the field's submit.
 * The text lives in the drafts kept by group, not in this component, so texts that the server
 * refused can come back into the field and takeDraftAlong can move it to the private chat. While a
 * send runs, the field and the button are both disabled.
 */
import { useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { t } from '@/i18n';
import { TextField, useFieldHeight } from '../../chat/composer/TextField';
import { useKeyboardUp } from '../../chat/composer/use-keyboard-up';
import {
  columns,
  Icon,
  leavesFocus,
  Press,
  underWhite,
  useChange,
  useScreenBottomPadding,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { tellFailure } from '../tell-failure';
import { useDraft } from './drafts';

const BUTTON = 44;

interface RequestComposerProps {
  /** The group. */
  chatId: string;
  /** Resolves once the text is stored on the device. */
  onSend: (text: string) => Promise<void>;
}

/** The field in which a member writes to a group's team. It takes only text. */
export function RequestComposer({ chatId, onSend }: RequestComposerProps) {
  const theme = useTheme();
  const bottom = useScreenBottomPadding();
  // With the keyboard up, a small gap replaces the screen's bottom padding.
  const paddingBottom = useKeyboardUp() ? 8 : bottom;
  // For a field height of 52 this gives (52 - 44) / 2 = 4, which centres the button on a field of
  // one line.
  const marginBottom = (useFieldHeight() - BUTTON) / 2; // level with the last line
  const field = useRef<TextInput>(null);
  const [text, write] = useDraft(chatId);
  const [isSending, change] = useChange();
  // Text of spaces alone counts as empty: the button is disabled and send does nothing.
  const trimmed = text.trim();

  const send = () => {
    if (!trimmed) return;
    // The draft is cleared only after onSend has resolved. If storing fails, write isn't reached,
    // so the text stays in the field and tellFailure shows the reason.
    const work = async () => {
      await onSend(trimmed);
      write(''); // now, because the composer disappears after the last allowed text
    };
    void change(work, { failed: tellFailure });
  };

  return (
    <View
      style={[
        styles.bar,
        { paddingBottom, backgroundColor: theme.surface, borderTopColor: theme.line },
      ]}
    >
      <View style={[columns.text, styles.line]}>
        <TextField
          ref={field}
          value={text}
          onChangeText={write}
          editable={!isSending}
          placeholder={t('chat.writeAMessageId')}
          onSubmit={send}
          style={[styles.field, { backgroundColor: theme.surface2 }]}
        />
        <Press
          {...leavesFocus}
          accessibilityLabel={t('privateRequests.sendMessage')}
          disabled={!trimmed || isSending}
          onPress={send}
          style={[styles.send, { backgroundColor: underWhite(theme, theme.accent), marginBottom }]}
        >
          <Icon name="send" width={2} color={theme.accentInk} />
        </Press>
      </View>
    </View>
  );
}

/**
 * The line aligns its children to the bottom, so the button stays there as the field grows.
 */
const styles = StyleSheet.create({
  bar: { paddingTop: 8, borderTopWidth: StyleSheet.hairlineWidth },
  line: { flexDirection: 'row', alignItems: 'flex-end', gap: 8, paddingHorizontal: 8 },
  field: {
    borderRadius: 12,
    fontSize: 16,
    paddingHorizontal: 14,
  },
  send: {
    width: BUTTON,
    height: BUTTON,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
