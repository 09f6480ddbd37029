/*
 * Puts a lesson's video together with what belongs below it: trouble messages, qualities,
 * questions and neighbouring lessons. `usePlaySession` supplies the current play record, and from
 * it comes either an embedded player, a native stream or no video at all. Both players report
 * through the same `player` props: samples go to `take` of `useWatching`, and a failure is noted
 * with the record that it happened to. `last` gives the latest sample back to the session and to
 * the buttons for asking and sharing.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { requestUrl } from '@/lib/api';
import type { LessonPlayRecord } from '@/lib/records';
import { sendLessonRef, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { NativeLessonVideo } from '@/platform/lesson-video';
import { steadyNow } from '@/platform/time';
import { Header, SafeScrollView, Screen, useOnceOnline, useScreenFocus } from '../../kit';
import { AroundLesson, AtThisMoment, Qualities, Trouble } from './below';
import { useLessonFullscreen } from './fullscreen';
import { LessonEmbed } from './LessonEmbed';
import { QuestionSheet } from './QuestionSheet';
import { streamOf } from './stream';
import { usePlaySession } from './use-play-session';
import { useWatching } from './use-watching';
import { frameHeight, VideoFrame } from './VideoFrame';

interface PlayerProps {
  play: LessonPlayRecord;
  /** In seconds. */
  startAt: number;
}

/**
 * Null means that the video isn't embedded and may have a stream of its own.
 */
const providerOf = ({ source }: LessonPlayRecord) =>
  source === 'youtube' || source === 'vimeo' ? source : null;

const DOUBLE_PRESS_MS = 600;
/** With less space below the video, as in low or enlarged windows, it scrolls with the rest. */
const LEAST_BELOW = 200;

/** A lesson's video, with questions, links and the lessons around it below. */
export function Player({ play: first, startAt }: PlayerProps) {
  const { lesson } = first;
  const community = useStore(({ chats }) => {
    const chat = chats[lesson.chat_id];
    return chat && chatTitle(chat);
  });
  // `last()` reads the position at the moment of a press, while `shown` is what the parts below
  // are drawn with.
  const { video, take, pause, last, shown } = useWatching(lesson.id, startAt, first.duration ?? 0);
  const session = usePlaySession(first, startAt, last);
  const { play, error } = session;
  const { full, toggle } = useLessonFullscreen();
  const window = useWindowDimensions();
  // The window's size stands in until `onLayout` has measured the real space.
  const [area, setArea] = useState(window);
  // Holds the record that failed instead of a flag. As soon as the session gives another record,
  // `hasFailed` is false without a reset.
  const [failedAt, setFailedAt] = useState<LessonPlayRecord | null>(null);
  const [quality, setQuality] = useState<number | 'auto'>('auto');
  // The second that a question is about, null while none is asked. 0 is a valid moment, so it has
  // to be compared with null.
  const [asked, setAsked] = useState<number | null>(null);
  const isInFront = useScreenFocus();
  // Starts at minus infinity so that the first press passes the check of the time between presses.
  const sharedAt = useRef(-Infinity);

  const provider = providerOf(play);
  // An embedded video has no stream, and neither has a session with an error. `element` is then
  // null unless there is an embed id.
  const stream = provider || error !== null ? null : streamOf(play);
  const hasFailed = failedAt === play;
  // A failed stream is renewed once the device is online. Embedded videos are left out, as they
  // don't play from a stream of the session.
  useOnceOnline(hasFailed && !provider, () => void session.renew(true));
  // Entries that aren't positive numbers drop out, including NaN. Without any height left, the
  // choice of quality is hidden and the native player gets `undefined` for it.
  const heights = (play.renditions ?? []).map(Number).filter((height) => height > 0);
  const player = {
    ref: video,
    onSample: (sample: Parameters<typeof take>[0]) => {
      if (sample.playing && hasFailed) setFailedAt(null); // it was only slow
      take(sample);
    },
    onError: () => setFailedAt(play),
  };
  // The native player's key contains the attempt, so a renewal mounts a new player even if the
  // address is the same. Autoplay waits while another screen is in front or a question is open.
  const element =
    provider && play.embed_id ? (
      <LessonEmbed
        {...player}
        provider={provider}
        id={play.embed_id}
        hash={play.embed_hash}
        startAt={startAt}
      />
    ) : stream ? (
      <NativeLessonVideo
        {...player}
        key={`${session.attempt} ${stream.uri}`}
        uri={requestUrl(stream.uri)}
        contentType={stream.contentType}
        headers={stream.headers}
        startAt={session.startAt}
        autoplay={session.autoplay && isInFront && asked === null}
        quality={heights.length > 0 ? quality : undefined}
      />
    ) : null;

  // With an area 400 high and a frame of 225, 175 are left. That is less than 200, so the part
  // below takes its natural height and the outer view scrolls it together with the video.
  const below = area.height - frameHeight(area.width, window.height, provider !== null);
  const isLow = !full && below < LEAST_BELOW;
  return (
    <Screen>
      {!full && <Header title={lesson.title} subtitle={lesson.section || community} />}
      <ScrollView
        bounces={false}
        overScrollMode="never"
        style={styles.area}
        contentContainerStyle={isLow ? undefined : styles.area}
        onLayout={({ nativeEvent: { layout } }) =>
          setArea((old) =>
            old.width === layout.width && old.height === layout.height
              ? old
              : { ...old, width: layout.width, height: layout.height },
          )
        }
      >
        <VideoFrame
          area={area}
          isFull={full}
          onToggle={toggle}
          watermark={play.watermark}
          isEmbed={provider !== null}
        >
          {element}
        </VideoFrame>
        {!full && (
          <SafeScrollView
            style={isLow ? styles.whole : styles.area}
            contentContainerStyle={styles.content}
          >
            <Trouble
              session={session}
              video={hasFailed ? 'failed' : element ? 'there' : 'none'}
              onRetry={() => void session.renew(hasFailed, true)}
            />
            {!provider && heights.length > 0 && (
              <Qualities heights={heights} value={quality} onChange={setQuality} />
            )}
            <AtThisMoment
              lesson={lesson}
              position={shown.position}
              onAsk={() => {
                // Pauses first, so that the video doesn't run on behind the sheet while the
                // question is typed.
                pause();
                setAsked(last().position);
              }}
              onShare={() => {
                // After a press at 1000 ms, one at 1400 is ignored and one at 1600 sends again. A
                // ref is used because it changes at once, without waiting for a render.
                if (steadyNow() - sharedAt.current < DOUBLE_PRESS_MS) return;
                sharedAt.current = steadyNow();
                sendLessonRef(lesson.chat_id, lesson.id, lesson.title, last().position, '');
                toast(t('course.lesson.lessonLinkSentToChatLid'));
              }}
            />
            <AroundLesson play={play} position={shown.position} length={shown.duration} />
          </SafeScrollView>
        )}
      </ScrollView>
      <QuestionSheet lesson={lesson} moment={asked} onClose={() => setAsked(null)} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1 },
  whole: { flexGrow: 0, flexShrink: 0 },
  content: { padding: 16, gap: 14 },
});
