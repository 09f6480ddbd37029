/** Notes above the field: who will read the text, how it will look, and what it refers to. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';
import { CutText, Icon, type IconName, leavesFocus, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { useReducedMotion } from '../../kit/motion/motion';
import { quotedText } from '../../message/quoted-text';
import { rich } from '../../message/rich-text';
import { encode, type SendOptions, type Writing } from './draft';
import type { ComposerState } from './use-composer';

/**
 * Built once at module level, so every note shares the same 180 ms fade.
 */
const FADE = FadeIn.duration(180);

/**
 * Common frame of the privacy banner and the reply or edit strip: an icon, the caller's lines and,
 * only when `onClose` is given, a close button. Leaving `onClose` out is how a caller shows a note
 * that can't be dismissed.
 */
function Note({
  icon,
  color,
  onClose,
  children,
}: {
  icon: IconName;
  color: string;
  onClose?: () => void;
  children: ReactNode;
}) {
  const theme = useTheme();
  // With reduced motion `entering` is undefined, so the note appears at once instead of fading in.
  const isStill = useReducedMotion();
  return (
    <Animated.View entering={isStill ? undefined : FADE} style={styles.note}>
      <Icon name={icon} size={20} color={color} />
      <View style={styles.texts}>{children}</View>
      {onClose && (
        <Press
          accessibilityLabel={t('common.cancel')}
          hitSlop={4}
          onPress={onClose}
          style={styles.close}
          {...leavesFocus}
        >
          <Icon name="close" size={20} color={theme.ink2} />
        </Press>
      )}
    </Animated.View>
  );
}

/** `onClose` is set only if the user has chosen the privacy. */
function PrivateBanner({
  privateTo,
  onClose,
}: {
  /**
   * Only picks the wording: 'coaches' names the coaches as readers, 'staff' the staff. Whether the
   * text is private at all is decided by `Notes`, before this is rendered.
   */
  privateTo: 'staff' | 'coaches';
  onClose?: () => void;
}) {
  const theme = useTheme();
  return (
    <Note icon="lock" color={theme.accent} onClose={onClose}>
      <Txt size={13.5} color={theme.accent}>
        {t(privateTo === 'coaches' ? 'private.coachesSee' : 'private.staffSee')}
      </Txt>
    </Note>
  );
}

/** The message being answered or edited. */
function TargetStrip({
  message,
  isEdit,
  onClose,
}: {
  message: MessageRecord;
  /**
   * Switches both the icon and the heading. Left out, as for a voice note being recorded, the
   * strip reads as a reply.
   */
  isEdit?: boolean;
  onClose?: () => void;
}) {
  const theme = useTheme();
  // A sender's title wins over the name. The fallback uses `||`, so an empty title also gives way
  // to the localized name.
  const { title, name } = message.sender;
  return (
    <Note icon={isEdit ? 'edit' : 'reply'} color={theme.accent} onClose={onClose}>
      <Txt w="bold" size={13.5} color={theme.accent} numberOfLines={1} style={styles.flush}>
        {isEdit
          ? t('chat.editMessageId')
          : t('chat.replyToId', { arg1: title || localizeDisplayName(name) })}
      </Txt>
      <CutText size={13.5} dim={2} lines={1} textFlow="content" cacheText={false}>
        {message.kind === 'image' && message.text
          ? t('chat.photoId') + message.text
          : quotedText(message)}
      </CutText>
    </Note>
  );
}

/** Shows custom emoji as others will see them: a text field can't draw them. */
function EmojiPreview({ writing }: { writing: Writing }) {
  const theme = useTheme();
  // Leaves before `encode` when the marks find nothing in the current text, so plain writing shows
  // no preview.
  if (!writing.marks.has(writing.text)) return null;
  const { text, ents } = encode(writing);
  // Without entities the bubble would merely repeat what the field already shows.
  if (ents.length === 0) return null;
  return (
    <View style={styles.preview}>
      <Txt size={12.5} dim={2}>
        {t('chat.messagePreviewId')}
      </Txt>
      <View style={[styles.bubble, { backgroundColor: theme.mine }]}>
        <Txt
          color={theme.mineInk}
          numberOfLines={2}
          textFlow="content"
          cacheText={false}
          content={text}
        >
          {rich(text, ents, 19)}
        </Txt>
      </View>
    </View>
  );
}

interface NotesProps {
  composer: ComposerState;
  /** What is sent with the voice note being recorded. It can't be changed any more. */
  recording: SendOptions | null;
  /**
   * Passed on to the banner in both states, recording or not.
   */
  privateTo: 'staff' | 'coaches';
  onPrivacyEnd: () => void;
}

/**
 * Has two sources. During a recording the notes come from its own options, otherwise from the live
 * composer state. The order is fixed: privacy first, then the emoji preview, then the target
 * nearest the field.
 */
export function Notes({ composer, recording, privateTo, onPrivacyEnd }: NotesProps) {
  // These notes get no `onClose`, because the options are already settled, and there is no emoji
  // preview.
  if (recording) {
    return (
      <>
        {recording.isPrivate && <PrivateBanner privateTo={privateTo} />}
        {recording.replyTo && <TargetStrip message={recording.replyTo} />}
      </>
    );
  }
  // Privacy can be ended here only when neither an edit nor `replyPrivate` holds. In those cases
  // the banner stays but loses its close button.
  const { editing, reply, replyPrivate } = composer;
  // An edit takes precedence over a reply, so at most one strip is shown. `isEdit` below follows
  // the same choice, and closing calls `endTarget` for either kind.
  const target = editing ?? reply;
  return (
    <>
      {composer.isPrivate && (
        <PrivateBanner
          privateTo={privateTo}
          onClose={editing || replyPrivate ? undefined : onPrivacyEnd}
        />
      )}
      <EmojiPreview writing={composer.writing} />
      {target && <TargetStrip message={target} isEdit={!!editing} onClose={composer.endTarget} />}
    </>
  );
}

const styles = StyleSheet.create({
  note: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 14,
    paddingTop: 4,
  },
  texts: { flex: 1, minWidth: 0 },
  flush: { paddingHorizontal: 0 }, // or `Txt` pads a name in another script
  close: { width: 44, height: 40, alignItems: 'center', justifyContent: 'center' },
  preview: { alignItems: 'flex-start', gap: 4, paddingHorizontal: 14, paddingTop: 8 },
  bubble: { maxWidth: '100%', borderRadius: 14, paddingHorizontal: 12, paddingVertical: 6 },
});
