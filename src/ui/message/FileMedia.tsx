/*
 * Draws a file attachment as a row with an icon, a name and a size, and a similar row that cannot
 * be pressed for a file that has expired. A press on FileMedia first resolves the address and then
 * opens the attachment; a failure of either step ends in an error toast. Whether the file is being
 * opened is read through useOpening by its `uri`, not kept in the component. Both rows share the
 * styles at the end.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { fileSize } from '@/i18n/format';
import { fileNameInOneLine } from '@/i18n/text';
import { errText } from '@/lib/error-texts';
import type { MessageKind } from '@/lib/records';
import { openAttachment, useOpening } from '@/lib/share';
import { toast } from '@/lib/toast';
import { shownAddress } from '@/platform/files';
import { Icon, Press, Txt, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';
import { fileTag } from './message-parts';

interface FileMediaProps {
  uri: string;
  name: string;
  /**
   * Tested with `!= null`, so an empty file still shows its size of 0, and only an unknown size is
   * left out.
   */
  size?: number;
  mine: boolean;
  /**
   * Disables the press, so the file cannot be opened from here, and keeps its name out of the text
   * cache.
   */
  protectedContent: boolean;
  browserOnly: boolean;
}

export function FileMedia(props: FileMediaProps) {
  const { uri, size, mine, protectedContent, browserOnly } = props;
  const theme = useTheme();
  // Looked up by address, so two bubbles with the same `uri` show the spinner together.
  const isOpening = useOpening((files) => !!files[uri]);
  // The one-line form serves the title, the tag on the icon and the name given to openAttachment,
  // so the three agree.
  const name = fileNameInOneLine(props.name);
  // The catch stands at the end of the chain to cover both steps. Since it handles their errors,
  // `onPress` can drop the promise with `void`.
  const open = () =>
    shownAddress(uri)
      .then((address) => openAttachment(address, { name, browserOnly }))
      .catch((error: unknown) => toast(errText(error), 'err'));
  return (
    <Press
      haptic={false}
      dim={false}
      disabled={protectedContent}
      accessibilityState={{ busy: isOpening }}
      onPress={() => void open()}
      style={styles.file}
    >
      <View style={[styles.icon, { backgroundColor: underWhite(theme, theme.accent) }]}>
        {isOpening ? (
          <ActivityIndicator aria-hidden color={theme.accentInk} />
        ) : (
          <>
            <Icon name="doc" size={20} color={theme.accentInk} />
            <Txt w="bold" size={9} color={theme.accentInk} numberOfLines={1} style={styles.tag}>
              {fileTag(name)}
            </Txt>
          </>
        )}
      </View>
      <View style={styles.texts}>
        <Txt
          size={14.5}
          numberOfLines={2}
          color={mine ? theme.mineInk : theme.ink}
          cacheText={!protectedContent}
        >
          {name}
        </Txt>
        {size != null && (
          <Txt size={12} color={mine ? theme.mineInk : theme.ink3} style={mine && styles.quiet}>
            {fileSize(size)}
          </Txt>
        )}
      </View>
    </Press>
  );
}

/**
 * Names for files without a name of their own. Kinds that are not listed fall back to
 * 'Bubble.fileBubble'.
 */
const KIND_NAMES: Partial<Record<MessageKind, TextKey>> = {
  image: 'Bubble.photoBubble',
  video: 'Bubble.videoBubble',
  voice: 'Bubble.voiceMessageBubble',
};

interface ExpiredMediaProps {
  kind: MessageKind;
  /**
   * Comes before the kind: a `voice` message called "a.ogg" shows that name, and one with an empty
   * or missing name shows the text for 'Bubble.voiceMessageBubble'.
   */
  name?: string;
  mine: boolean;
}

/** Shown for a file that the server no longer keeps. */
export function ExpiredMedia({ kind, name = '', mine }: ExpiredMediaProps) {
  const theme = useTheme();
  return (
    <View style={[styles.file, styles.expired]}>
      <View
        style={[
          styles.icon,
          styles.small,
          { backgroundColor: mine ? 'rgba(0,0,0,0.08)' : theme.surface2 },
        ]}
      >
        <Icon name="clock" size={20} color={mine ? theme.mineInk : theme.ink3} />
      </View>
      <View style={styles.texts}>
        <Txt size={14.5} numberOfLines={1} color={mine ? theme.mineInk : theme.ink}>
          {fileNameInOneLine(name) || t(KIND_NAMES[kind] ?? 'Bubble.fileBubble')}
        </Txt>
        <Txt size={12} color={mine ? theme.mineInk : theme.ink3} style={mine && styles.quiet}>
          {t('file.expired')}
        </Txt>
      </View>
    </View>
  );
}

/**
 * `expired` and `small` must follow `file` and `icon` in their style arrays, since later entries
 * win: the row becomes 230 wide instead of 240, and the icon 40 square instead of 44.
 */
const styles = StyleSheet.create({
  file: {
    width: 240,
    maxWidth: '100%',
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
  },
  expired: { width: 230 },
  icon: { width: 44, height: 44, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  small: { width: 40, height: 40 },
  tag: { lineHeight: 11 },
  texts: { flex: 1 },
  quiet: { opacity: 0.7 },
});
