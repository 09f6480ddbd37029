/*
 * Plays one video of the full-screen viewer and draws its controls. The address is handed to the
 * media hook only once the page has been in front; when a file comes back, the player mounts, and
 * an effect plays or pauses it through `lead` as the page comes and goes. The player reports its
 * state and time through callbacks, which feed the button, the seek bar and the time text. Seeking
 * goes the other way, through the player's ref. Rate and looping are held here and edited in a
 * sheet.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList, duration } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { useViewedMedia } from '@/lib/media-cache';
import { VideoView } from '@/platform/video-view';
import { Icon, LeftToRight, Press, Txt } from '../kit';
import { usePicture, useShownAddress } from '../message/use-picture';
import { CONTROLS, SHADE } from './Caption';
import { SeekBar } from './SeekBar';
import { SpeedSheet } from './SpeedSheet';
import { useVideo } from './use-video';

interface VideoPageProps {
  uri: string;
  /** Shown until the video is there. */
  poster?: string;
  /**
   * Applies to the poster as well as to the video, so both are loaded under the same rule.
   */
  protectedMedia: boolean;
  /** Whether it is the page in front. */
  active: boolean;
  width: number;
  height: number;
  /** Whether header, caption and controls show. */
  chrome: boolean;
  /**
   * Gets the taps on the picture. The play button and the bar lie over the pressable and handle
   * their own.
   */
  onTap: () => void;
  /** The safe area at the bottom. */
  bottom: number;
  /** The viewer draws a caption above the controls. */
  caption: boolean;
  /** The video's label for screen readers. */
  label: string;
}

/** If a video is this close to its end, playing starts from the beginning. */
const END_S = 0.2;

/** A full-screen video. It loads when it is first in front, and plays whenever it is. */
export function VideoPage(props: VideoPageProps) {
  const { uri, poster, protectedMedia, active, width, height, chrome, onTap, label } = props;
  // Turns true once and never back, so the media stays requested after the user has paged on, and
  // returning doesn't start from nothing.
  const [wasActive, setWasActive] = useState(active);
  // Setting state while rendering makes React render again at once with the new value. The check
  // for `wasActive` is what ends this; without it the component would render forever.
  if (active && !wasActive) setWasActive(true);
  const address = useShownAddress(uri);
  const media = useViewedMedia(wasActive ? address : undefined, {
    protected: protectedMedia,
    active,
  });
  const still = usePicture(poster, { protectedContent: protectedMedia });

  const { video, lead } = useVideo();
  const [isPlaying, setPlaying] = useState(false);
  // A length of 0 means it isn't known yet: the poster still shows, and `playOrPause` skips its
  // check for the end. A time report without a length keeps the one known before.
  const [time, setTime] = useState({ position: 0, length: 0 });
  // Rate and looping belong to this page alone, so another video begins at normal speed and
  // without looping.
  const [rate, setRate] = useState(1);
  const [loops, setLoops] = useState(false);
  const [isChoosingSpeed, setChoosingSpeed] = useState(false);

  const isLoaded = !!media.uri;
  // Runs again when the file arrives, so a page that came to the front before its media was there
  // starts playing then. Leaving the front pauses in either case.
  useEffect(() => {
    if (!active) lead.pause();
    else if (isLoaded) lead.play();
  }, [active, isLoaded, lead]);

  // Shows the new position at once instead of waiting for the player's next report. Without a
  // mounted player only the shown time changes.
  const seek = (position: number) => {
    video.current?.seek(position);
    setTime({ ...time, position });
  };
  const playOrPause = () => {
    if (isPlaying) return lead.pause();
    // With a length of 60, a position from 59.8 on counts as the end, so playing first goes back
    // to 0.
    if (time.length > 0 && time.position >= time.length - END_S) seek(0);
    return lead.play();
  };

  return (
    <View style={{ width, height }}>
      <Pressable accessible={false} tabIndex={-1} onPress={onTap} style={styles.fill}>
        {poster && time.length === 0 && (
          <Image {...still} contentFit="contain" style={StyleSheet.absoluteFill} />
        )}
        <View accessible accessibilityRole="image" accessibilityLabel={label} style={styles.video}>
          {media.uri && (
            <VideoView
              ref={video}
              uri={media.uri}
              headers={media.headers}
              rate={rate}
              loops={loops}
              onPlaying={(next) => {
                // The button follows what the player reports, not what was asked of it:
                // `isPlaying` is set nowhere else.
                setPlaying(next);
                if (next) lead.hasStarted();
              }}
              onTime={(position, length) =>
                setTime((before) => ({ position, length: length > 0 ? length : before.length }))
              }
              style={styles.fill}
            />
          )}
        </View>
      </Pressable>
      {chrome && (
        <>
          <View style={[StyleSheet.absoluteFill, styles.middle]}>
            <Press
              accessibilityLabel={t(isPlaying ? 'media.pause' : 'media.play')}
              onPress={playOrPause}
              style={styles.play}
            >
              <Icon name={isPlaying ? 'pause' : 'play'} size={30} color="#fff" />
            </Press>
          </View>
          <LeftToRight
            style={[
              styles.bar,
              { paddingBottom: props.bottom + 16 },
              props.caption && { height: props.bottom + CONTROLS, backgroundColor: SHADE },
            ]}
          >
            <Press
              accessibilityLabel={commaList([
                t('viewer.playbackSpeedViewer'),
                `${LRM}${formatNumber(rate)}×`,
              ])}
              onPress={() => setChoosingSpeed(true)}
              style={styles.speed}
            >
              <Txt w="bold" size={14} color="#fff" center>{`${LRM}${formatNumber(rate)}×`}</Txt>
            </Press>
            <SeekBar position={time.position} length={time.length} onSeek={seek} />
            <Txt size={13} color="#fff" center style={styles.time}>
              {`${LRM}${duration(time.position)} / ${duration(time.length)}`}
            </Txt>
          </LeftToRight>
        </>
      )}
      <SpeedSheet
        open={isChoosingSpeed}
        onClose={() => setChoosingSpeed(false)}
        rate={rate}
        setRate={setRate}
        loops={loops}
        setLoops={setLoops}
      />
    </View>
  );
}

/**
 * `video` takes no touches, so they reach the pressable around it. `middle` covers the whole page
 * but lets touches beside the play button through, or tapping the picture would do nothing while
 * the controls show.
 */
const styles = StyleSheet.create({
  fill: { width: '100%', height: '100%' },
  video: { width: '100%', height: '100%', pointerEvents: 'none' },
  middle: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-none' },
  play: {
    width: 68,
    height: 68,
    borderRadius: 34,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingTop: 10,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  speed: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  time: { minWidth: 86 },
});
