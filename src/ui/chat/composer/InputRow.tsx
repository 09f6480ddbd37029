/*
 * Lays out the composer's text field between its buttons and passes typed text to the composer
 * state. While a message is edited, the emoji, private and attach buttons are gone and the field
 * stands alone. Typing also tells the chat that the user is writing, at a limited rate and not for
 * private messages. The hint is sized from the window's width, so that a short one stays on one
 * line.
 */
import { type RefObject, useRef } from 'react';
import { StyleSheet, type TextInput, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n';
import { sendTyping } from '@/lib/store';
import { steadyNow } from '@/platform/time';
import { Icon, leavesFocus, Press } from '../../kit';
import { useInterfaceScale, useTheme } from '../../kit/look/theme';
import type { ComposerProps } from './Composer';
import type { PanelState } from './panel/use-panel';
import { TEXT_SIZE, TextField, useFieldHeight } from './TextField';
import type { ComposerState } from './use-composer';

/**
 * Least time between two typing signals.
 */
const TYPING_EVERY_MS = 3_000;

interface InputRowProps extends Pick<ComposerProps, 'plain' | 'textOff' | 'privateToggle'> {
  composer: ComposerState;
  /**
   * Owned by the parent and attached to the text field here.
   */
  field: RefObject<TextInput | null>;
  /** Nothing can be written or attached for now. */
  disabled: boolean;
  onSubmit: () => void;
  setPrivateOn: (next: boolean) => void;
  panel: PanelState;
  onAttach: () => void;
}

/** Greatest width of everything beside the hint. */
const BESIDE_HINT = 216;
/**
 * A hint that would have to be smaller than this keeps the normal size and may wrap.
 */
const SMALLEST_HINT = 12;
/** Average width of a letter as a share of the font size. */
const LETTER = 0.48;

/** Shrinks a short hint that would break into two lines. Whole sentences may take several. */
function useHintStyle(hint: string) {
  const { width } = useWindowDimensions();
  // Font size at which the hint just fills the free width. In a window 360 wide, 20 letters give
  // 144 / 9.6 = 15. With 40 letters it is 144 / 19.2 = 7.5, below the smallest size, so the result
  // is null. An empty hint gives Infinity, which the minimum below caps at `TEXT_SIZE`.
  const fitting = (width - BESIDE_HINT) / (hint.length * LETTER);
  // Divided by the interface scale, so at a scale of 1.25 a fitting size of 15 becomes 12.
  const fontSize = Math.min(TEXT_SIZE, fitting / useInterfaceScale());
  return fitting < SMALLEST_HINT ? null : { fontSize };
}

/** The text field with its buttons on both sides. */
export function InputRow(props: InputRowProps) {
  const { composer, panel, field, disabled, onSubmit, onAttach } = props;
  const { chatId, sendPrivate, editing } = composer;
  const theme = useTheme();
  // The buttons take their height from the field's hook, and the row aligns them to its bottom
  // edge.
  const tool = [styles.tool, { height: useFieldHeight() }];
  // A ref, since noting the time needn't render the row again.
  const lastTypingAt = useRef(0);
  const placeholder = placeholderOf(props);
  const hintStyle = useHintStyle(placeholder);

  const write = (text: string) => {
    // Comes before the early return, or text typed between two signals would be lost.
    composer.setDraftText(text);
    const now = steadyNow();
    // After a signal at 10 000, typing at 13 000 is still silent and at 13 001 signals again.
    // Private typing leaves the time untouched, so it doesn't delay the next public signal.
    if (composer.isPrivate || now - lastTypingAt.current <= TYPING_EVERY_MS) return;
    lastTypingAt.current = now;
    sendTyping(chatId);
  };

  // `textOff` locks the field alone, while `disabled` also blocks the private and attach buttons.
  // The hint's font size applies only to an empty draft, so written text keeps its usual size.
  return (
    <View style={[styles.row, editing && styles.alone]}>
      {!editing && (
        <Press
          accessibilityLabel={t('EmojiGifPanel.emojiEmojigifpanel')}
          accessibilityState={{ expanded: panel.panelOpen }}
          onPress={panel.toggle}
          style={tool}
          {...leavesFocus}
        >
          <Icon name={panel.panelOpen ? 'edit' : 'smile'} color={theme.ink2} />
        </Press>
      )}
      <TextField
        ref={field}
        value={composer.draftText}
        onChangeText={write}
        editable={!props.textOff && !disabled}
        placeholder={placeholder}
        onSubmit={onSubmit}
        onBlur={panel.onFieldBlur}
        onFocus={panel.onFieldFocus}
        style={composer.draftText === '' && hintStyle}
      />
      {props.privateToggle && !editing && !composer.replyPrivate && (
        <Press
          accessibilityLabel={t('private.sendPrivately')}
          accessibilityState={{ selected: sendPrivate }}
          disabled={disabled}
          onPress={() => props.setPrivateOn(!sendPrivate)}
          style={tool}
          {...leavesFocus}
        >
          <Icon name="lock" color={sendPrivate ? theme.accent : theme.ink2} />
        </Press>
      )}
      {!editing && (
        <Press
          accessibilityLabel={t('chatErgonomics.sendMedia')}
          disabled={disabled}
          onPress={onAttach}
          style={tool}
        >
          <Icon name="attach" color={theme.ink2} />
        </Press>
      )}
    </View>
  );
}

/**
 * Saved messages get their own hint even if `textOff` is set.
 */
function placeholderOf({ plain, textOff }: Pick<ComposerProps, 'plain' | 'textOff'>): string {
  if (plain) return t('chat.writeANoteId');
  return t(textOff ? 'chat.onlyAdminsCanWriteMessagesYouCanId' : 'chat.writeAMessageId');
}

/**
 * `alone` adds space at the start, where the emoji button stands when nothing is being edited.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', paddingHorizontal: 2 },
  alone: { paddingStart: 12 },
  tool: { width: 44, alignItems: 'center', justifyContent: 'center' },
});
