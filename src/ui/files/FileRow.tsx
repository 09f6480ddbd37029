/*
 * Draws the rows of the tabs that have no grid. `FileRow` has two separate press areas, one that
 * opens the file and one that archives it, and both call the `actions` given by the list.
 * `LinkRow` shows the message around a link and leaves the press to its caller.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { clock, commaList, dateTime, fileSize } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { fileNameInOneLine } from '@/i18n/text';
import type { FileItemRecord, MessageRecord } from '@/lib/records';
import { useOpening } from '@/lib/share';
import { Icon, type IconName, Press, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import type { FileActions } from './FileTile';
import { retentionLabel } from './retention';

/**
 * The icon of each kind, and the name shown for a file that has none.
 */
const KINDS: Record<FileItemRecord['kind'], [icon: IconName, name: TextKey]> = {
  voice: ['mic', 'chat.voiceMessage'],
  image: ['image', 'admin.chat.image'],
  video: ['play', 'admin.chat.videoId'],
  file: ['doc', 'admin.chat.fileId'],
};

interface FileRowProps {
  file: FileItemRecord;
  /**
   * Only passed on to `retentionLabel`, which words the last fact of the row.
   */
  storageV2: boolean;
  actions: FileActions;
}

/** A file in a list, with its size and date. */
export function FileRow({ file, storageV2, actions }: FileRowProps) {
  const theme = useTheme();
  const { archived, created_at: sentAt } = file;
  const [icon, kind] = KINDS[file.kind];
  // `||` and not `??`, because a missing name has become an empty text by then. A voice message
  // without a name is shown as the text for its kind.
  const name = fileNameInOneLine(file.name ?? '') || t(kind);
  // Looks the file up by its url, not its id, so two rows with the same url show the spinner
  // together.
  const isOpening = useOpening((files) => !!files[file.url]);
  // A size of 0 and a missing label leave empty values here, which are filtered out before
  // joining. Such a file shows only its date and time, without a stray separator.
  const facts = [
    file.size > 0 && fileSize(file.size),
    `${dateTime(sentAt, { day: 'numeric', month: 'short' })} ${clock(sentAt)}`,
    retentionLabel(file, storageV2)?.long,
  ];
  // Missing when the file can't be archived by this user. The bookmark button is then left out,
  // not disabled.
  const { toggle } = actions;
  return (
    <View style={styles.row}>
      <Press
        haptic={false}
        accessibilityState={{ busy: isOpening }}
        onPress={() => actions.open(file)}
        style={styles.file}
      >
        <View style={[styles.icon, { backgroundColor: theme.accentSoft }]}>
          {isOpening ? (
            <ActivityIndicator aria-hidden color={theme.accent} />
          ) : (
            <Icon name={icon} color={theme.accent} />
          )}
        </View>
        <View style={styles.texts}>
          <Txt numberOfLines={2}>{name}</Txt>
          <Txt size={12.5} dim={2}>
            {facts.filter(Boolean).join(' · ')}
          </Txt>
        </View>
      </Press>
      {toggle && (
        <Press
          accessibilityLabel={commaList([t('chat.archiveOrUnarchiveFileId'), name])}
          accessibilityState={{ selected: archived }}
          onPress={() => toggle(file)}
          style={styles.archive}
        >
          <Icon
            name="bookmark"
            color={archived ? theme.accent : theme.ink3}
            width={archived ? 2.8 : undefined}
          />
        </Press>
      )}
    </View>
  );
}

/** A message with a link in it. */
export function LinkRow({ message, onPress }: { message: MessageRecord; onPress: () => void }) {
  // Shows up to three lines of the message's own text, not the link taken out of it, under the
  // sender's name.
  const theme = useTheme();
  return (
    <Press
      haptic={false}
      onPress={onPress}
      style={[styles.link, { backgroundColor: theme.surface }]}
    >
      <Txt w="bold" size={13} color={theme.mineLink} numberOfLines={1}>
        {localizeDisplayName(message.sender.name)}
      </Txt>
      <Txt numberOfLines={3} textFlow="content">
        {message.text}
      </Txt>
    </Press>
  );
}

/**
 * `file` takes all the width that the 44 wide archive button leaves. The icon fits the minimum
 * height: 42 and twice 8 of padding make 58, below 62. Only a text of several lines makes the row
 * higher.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12 },
  file: {
    flex: 1,
    minWidth: 0,
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 8,
  },
  icon: { width: 42, height: 42, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0 },
  archive: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  link: { gap: 4, marginHorizontal: 12, marginVertical: 4, padding: 12, borderRadius: radius.m },
});
