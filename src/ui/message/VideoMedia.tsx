/*
 * Draws a video in a chat as a still tile: a poster if there is one, a play icon and the length.
 * Nothing plays here; a tap hands the video's address, chat and sequence number to the viewer. A
 * second component takes the tile's place, with a spinner and a line of text, for a video that
 * can't be played yet.
 */
import { Image } from 'expo-image';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { openViewer } from '../common/open-viewer';
import { Icon, Txt } from '../kit';
import { BubbleMediaTap, type OnMediaTouch } from './BubbleMediaTap';
import { TILE_WIDTH } from './ImageMedia';
import { tileHeight } from './message-parts';
import { usePicture } from './use-picture';

interface VideoMediaProps {
  uri: string;
  /**
   * Without it, the tile stays a dark box with the play icon.
   */
  poster?: string;
  protectedContent: boolean;
  w?: number;
  h?: number;
  /** In seconds. */
  dur?: number;
  chatId: string;
  /**
   * While it is null or absent, protected content can't be opened; 0 counts as a number.
   */
  seq?: number | null;
  radius?: number;
  /** What screen readers call it. */
  label: string;
  onMediaTouch?: OnMediaTouch;
}

/** The poster of a video, which plays in the viewer. */
export function VideoMedia({
  uri,
  poster,
  protectedContent,
  w = 16,
  h = 9,
  dur = 0,
  chatId,
  seq,
  radius = 11,
  label,
  onMediaTouch,
}: VideoMediaProps) {
  // Called even without a poster, because hooks must run in every render; the result is used only
  // if there is one.
  const picture = usePicture(poster, { protectedContent });
  const height = tileHeight(TILE_WIDTH, { w, h, otherwise: 16 / 9 }, 140, 340);
  // The `picture` given to `open` comes from the tap component and hides the one from the hook
  // above. The length is left out at 0, which is also the default. Its left-to-right mark keeps
  // the digits and colon in order within right-to-left text.
  return (
    <BubbleMediaTap
      onMediaTouch={onMediaTouch}
      label={label}
      open={(picture) => openViewer({ uri, chatId, seq, video: true }, picture)}
      disabled={protectedContent && seq == null}
    >
      <View style={[styles.tile, { height, borderRadius: radius }]}>
        {!!poster && (
          <Image
            {...picture}
            recyclingKey={null} // keeps the device's picture until the server's is loaded
            contentFit="cover"
            accessible={false}
            style={StyleSheet.absoluteFill}
          />
        )}
        <View style={styles.disc}>
          <Icon name="play" size={24} color="#fff" />
        </View>
        {dur > 0 && (
          <View style={styles.duration}>
            <Txt size={11} color="#fff">
              {LRM + duration(dur)}
            </Txt>
          </View>
        )}
      </View>
    </BubbleMediaTap>
  );
}

/** Shown while the server converts a new video. */
export function VideoInPreparation({ ink }: { ink: string }) {
  // `accessible` makes the spinner and text one element for screen readers.
  return (
    <View accessible accessibilityLiveRegion="polite" style={styles.preparing}>
      <ActivityIndicator aria-hidden color={ink} />
      <Txt size={13} color={ink} center>
        {t('media.processingOnServer')}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    width: TILE_WIDTH,
    maxWidth: '100%',
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#111',
  },
  disc: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.18)',
    // Keeps the icon visible on a bright picture.
    boxShadow: '0 0 18px rgba(0,0,0,0.4)',
  },
  duration: {
    position: 'absolute',
    top: 7,
    left: 7,
    paddingHorizontal: 6,
    borderRadius: 8,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  preparing: {
    minWidth: 170,
    paddingVertical: 20,
    alignItems: 'center',
    gap: 8,
  },
});
