/*
 * Draws one square of the media grid, with its picture, a play sign for videos and a strip that
 * tells how long the file is kept. It also defines `FileActions`, the set of handlers that the
 * list shares between tiles and rows. A press opens the file along with a handle on the pressed
 * picture, and a long press archives it. The button for the original lies beside the press area,
 * on top of it.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { clock, dayLabel } from '@/i18n/format';
import type { FileItemRecord } from '@/lib/records';
import { SmallPicture } from '../common/open-viewer';
import { Icon, Press, Txt } from '../kit';
import { usePicture } from '../message/use-picture';
import { retentionLabel } from './retention';

/**
 * What can be done with a file. A missing `toggle` means that archiving isn't offered, and tiles
 * and rows then leave out its controls.
 */
export interface FileActions {
  /** `picture`: the one that was pressed, if any. */
  open: (file: FileItemRecord, picture?: SmallPicture) => void;
  /** Archives the file, or takes it out again. */
  toggle?: (file: FileItemRecord) => void;
  download: (file: FileItemRecord) => void;
  /** Id of the file whose original is being downloaded. */
  downloading: string | null;
}

interface FileTileProps {
  file: FileItemRecord;
  /**
   * Width and height in one. The list works it out from its own width, so that three tiles fill a
   * row.
   */
  side: number;
  isProtected: boolean;
  hasOriginal: boolean;
  storageV2: boolean;
  actions: FileActions;
}

/** A photo or a video in the grid. */
export function FileTile(props: FileTileProps) {
  const { file, side, isProtected, hasOriginal, storageV2, actions } = props;
  const { open, toggle } = actions;
  // Created once per tile and kept over all renders. The same object holds the ref of the press
  // area and goes to `open`, so it must not be replaced in between.
  const [picture] = useState(() => new SmallPicture());
  const isPhoto = file.kind === 'image';
  const label = retentionLabel(file, storageV2);
  // Replaces the picture for screen readers, so it carries the long form of the label while the
  // strip shows the short one. Without a label that part is filtered out.
  const name = [
    t(isPhoto ? 'Bubble.photoBubble' : 'Bubble.videoBubble'),
    dayLabel(file.created_at),
    clock(file.created_at),
    label?.long,
  ];
  // The outer view gives the size and is the frame for the download button, which is placed
  // absolutely and stays outside the tile's own `Press`.
  return (
    <View style={{ width: side, height: side }}>
      <Press
        ref={picture.hold}
        haptic={false}
        accessibilityLabel={name.filter(Boolean).join(' · ')}
        onPress={() => open(file, picture)}
        onLongPress={toggle && (() => toggle(file))}
        {...(toggle && {
          accessibilityActions: [{ name: 'longpress', label: t('chat.archiveOrUnarchiveFileId') }],
          // Offers the long press to screen readers. The event's name isn't checked, as only one
          // action is registered; a second one would need that check.
          onAccessibilityAction: () => toggle(file),
        })}
        style={styles.tile}
      >
        {isPhoto || file.thumb ? (
          <FileThumbnail uri={file.thumb ?? file.url} protectedContent={isProtected} />
        ) : null}
        {!isPhoto && (
          <View style={styles.play}>
            <Icon name="play" size={20} color="#fff" />
          </View>
        )}
        {label && (
          <View style={styles.label}>
            {file.archived && <Icon name="bookmark" size={12} color="#fff" />}
            <Txt size={10.5} color="#fff" numberOfLines={1} accessible={false} style={styles.words}>
              {label.short}
            </Txt>
          </View>
        )}
      </Press>
      {hasOriginal && <OriginalButton file={file} actions={actions} />}
    </View>
  );
}

/**
 * A component of its own, so that `usePicture` runs only if there is something to show. A photo
 * without a thumbnail falls back to its url, while a video without one keeps the dark background.
 */
function FileThumbnail(props: { uri: string; protectedContent: boolean }) {
  // The policy is taken out to narrow it: `none` stays, and everything else becomes `memory`,
  // which keeps the grid's pictures out of the disk cache.
  const { cachePolicy, ...picture } = usePicture(props.uri, props);
  return (
    <Image
      {...picture}
      cachePolicy={cachePolicy === 'none' ? 'none' : 'memory'}
      contentFit="cover"
      transition={120}
      accessible={false}
      style={StyleSheet.absoluteFill}
    />
  );
}

/**
 * `downloading` holds a single id, so one download at a time is possible. While it runs, the
 * buttons of all tiles are disabled, but only the one with that id shows the spinner.
 */
function OriginalButton({ file, actions }: Pick<FileTileProps, 'file' | 'actions'>) {
  const { download, downloading } = actions;
  const isBusy = downloading === file.id;
  return (
    <Press
      accessibilityLabel={t('storage.downloadOriginal')}
      accessibilityState={{ busy: isBusy }}
      disabled={downloading !== null}
      dim={!isBusy}
      hitSlop={6}
      onPress={() => download(file)}
      style={styles.download}
    >
      {isBusy ? (
        <ActivityIndicator size="small" color="#fff" />
      ) : (
        <Icon name="download" size={17} color="#fff" />
      )}
    </Press>
  );
}

/**
 * `overflow` on the tile cuts the picture and the label strip to its rounded corners. The round
 * shapes need a radius of half their side: 18 for 36, and 17 for 34.
 */
const styles = StyleSheet.create({
  tile: {
    width: '100%',
    height: '100%',
    borderRadius: 8,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#111',
  },
  play: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  label: {
    position: 'absolute',
    start: 0,
    end: 0,
    bottom: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 6,
    paddingVertical: 3,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  words: { flexShrink: 1 },
  download: {
    position: 'absolute',
    top: 4,
    end: 4,
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
});
