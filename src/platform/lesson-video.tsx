import type Hls from 'hls.js';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { needed } from './needed-code';
import { useFetched } from './video-view';

/** How far a video is, as every player of lessons tells it about once a second. */
export interface PlaybackSample {
  /** In seconds, as is the duration, which is 0 until it is known. */
  position: number;
  duration: number;
  playing: boolean;
  /** It has reached its end. */
  done: boolean;
}

export interface LessonVideoControl {
  pause(): void;
}

export interface LessonVideoProps {
  ref?: Ref<LessonVideoControl>;
  uri: string;
  /** "hls" for a stream; anything else comes as one file. */
  contentType: string;
  /** For the origin of `uri` alone. */
  headers?: Record<string, string>;
  /** What counts is what it is told at first, as for `autoplay`. */
  startAt: number;
  autoplay: boolean;
  /** The greatest height; absent where there is nothing to choose from. */
  quality?: number | 'auto';
  onSample: (sample: PlaybackSample) => void;
  onError: () => void;
}

const STREAM = 'application/vnd.apple.mpegurl';
const LINE_RETRY_MS = 2_000;

interface Stream {
  library?: Hls;
  end: () => void;
}

/** Has the video play a stream: by itself where it can, for it sends no headers and offers no choice of quality. */
async function openStream(
  video: HTMLVideoElement,
  { uri, headers, quality, startAt }: LessonVideoProps,
  fail: () => void,
  /** The qualities are known. */
  ready: () => void,
): Promise<Stream> {
  if (!headers && quality === undefined && video.canPlayType(STREAM) !== '') {
    video.src = uri;
    return { end: () => video.removeAttribute('src') };
  }
  const { default: Library } = await needed(import('hls.js'));
  if (!Library.isSupported()) throw new Error('no streams');
  const { origin } = new URL(uri);
  const { default: pieces } = Library.DefaultConfig.fragLoadPolicy;
  const errorRetry = { ...pieces.errorRetry!, maxRetryDelayMs: LINE_RETRY_MS };
  const library = new Library({
    startPosition: startAt > 0 ? startAt : -1,
    fragLoadPolicy: { default: { ...pieces, errorRetry } },
    xhrSetup: (request, url) => {
      // The pieces of a stream may lie elsewhere: nobody there learns who is watching.
      if (new URL(url).origin !== origin) return;
      for (const [name, value] of Object.entries(headers ?? {}))
        request.setRequestHeader(name, value);
    },
  });
  const goOn = () => (library.levels.length > 0 ? library.startLoad() : library.loadSource(uri));
  let hasRecovered = false;
  let waiting: ReturnType<typeof setTimeout> | undefined;
  library.on(Library.Events.ERROR, (_event, { fatal, type, response, errorAction }) => {
    const status = response?.code ?? 0;
    const isRefused = status >= 400 && status < 500;
    if (type === Library.ErrorTypes.NETWORK_ERROR && !isRefused) {
      // Until the line is back the video plays what it has. The library tries again a few times, and then gives up.
      const isTriedAgain = fatal || (errorAction?.retryCount ?? 0) > 0;
      if (isTriedAgain && video.readyState < video.HAVE_FUTURE_DATA) fail();
      clearTimeout(waiting);
      if (fatal) waiting = setTimeout(goOn, LINE_RETRY_MS);
    } else if (fatal && type === Library.ErrorTypes.MEDIA_ERROR && !hasRecovered) {
      hasRecovered = true;
      library.recoverMediaError();
    } else if (fatal) fail();
  });
  addEventListener('online', goOn);
  library.once(Library.Events.MANIFEST_PARSED, ready);
  library.loadSource(uri);
  library.attachMedia(video);
  return {
    library,
    end: () => {
      clearTimeout(waiting);
      removeEventListener('online', goOn);
      library.destroy();
    },
  };
}

function limit(library: Hls | undefined, quality: LessonVideoProps['quality']) {
  if (!library) return;
  const fitting = library.levels.findLastIndex(({ height }) => height <= Number(quality));
  const most = typeof quality === 'number' ? Math.max(0, fitting) : -1;
  if (most === library.autoLevelCapping) return;
  library.autoLevelCapping = most;
  if (most < 0 || library.currentLevel < 0) return;
  library.nextLevel = most; // what has been loaded ahead goes, or the choice would show much later
  library.loadLevel = -1; // a slow connection may still ask for less
}

/** A lesson's video with the browser's controls, without those that lead out of the lesson. */
export function NativeLessonVideo(props: LessonVideoProps) {
  const { ref, uri, contentType, headers, startAt, autoplay, quality, onSample } = props;
  /** Until there is something to be led; from then on the browser shows by itself that it waits. */
  const [isLoading, setLoading] = useState(true);
  const onError = () => {
    setLoading(false);
    props.onError();
  };
  const video = useRef<HTMLVideoElement>(null);
  const stream = useRef<Stream>(undefined);
  const hasStarted = useRef(false);
  const isStream = contentType === 'hls';
  const file = useFetched(uri, isStream ? undefined : headers, onError);
  /** Whoever has left before the video was there doesn't hear it begin. */
  const mayStart = useRef(autoplay);
  useImperativeHandle(ref, () => ({
    pause() {
      mayStart.current = false;
      video.current?.pause();
    },
  }));

  const applyQuality = useEffectEvent(() => limit(stream.current?.library, quality));
  const fail = useEffectEvent(onError);
  const open = useEffectEvent((element: HTMLVideoElement) =>
    openStream(element, props, fail, applyQuality),
  );
  useEffect(() => {
    const element = video.current;
    if (!isStream || !element) return undefined;
    let isWanted = true;
    open(element).then(
      (opened) => {
        if (!isWanted) return opened.end();
        stream.current = opened;
      },
      () => isWanted && fail(),
    );
    return () => {
      isWanted = false;
      stream.current?.end();
      stream.current = undefined;
    };
  }, [isStream, uri]);
  useEffect(() => applyQuality(), [quality]);

  const tell = (done = false) => {
    const element = video.current;
    if (!element || !hasStarted.current) return;
    const { currentTime: position, duration, paused, ended } = element;
    onSample({
      position,
      duration: Number.isFinite(duration) ? duration : 0,
      playing: !paused && !ended,
      done,
    });
  };
  const start = () => {
    const element = video.current;
    if (!element || hasStarted.current) return;
    if (startAt > 0) element.currentTime = startAt;
    hasStarted.current = true;
    tell();
    // The browser may want a press first.
    if (mayStart.current && !document.hidden) element.play().catch(() => undefined);
  };
  const loaded = () => {
    setLoading(false);
    start();
  };
  const catchUp = useEffectEvent(() => {
    const element = video.current;
    if (element?.error) onError();
    else if (element && element.readyState >= element.HAVE_METADATA) loaded();
  });
  // On a slow phone the file may have come, or failed, before the video stood in the page: nobody heard of that.
  useEffect(() => catchUp(), []);
  return (
    <View style={styles.frame}>
      <video
        ref={video}
        src={isStream ? undefined : file}
        controls={!isLoading}
        controlsList="nodownload nofullscreen noremoteplayback"
        disablePictureInPicture
        disableRemotePlayback
        playsInline
        preload="auto"
        onLoadedMetadata={loaded}
        onPlaying={() => tell()}
        onPause={() => tell()}
        onSeeking={() => tell()} // a video that begins anew goes on from here, though nothing of it has come
        onTimeUpdate={() => tell()}
        onEnded={() => tell(true)}
        onError={() => video.current?.error && !stream.current?.library && onError()}
        style={styles.video as object}
      />
      {isLoading && <ActivityIndicator color="#fff" size="large" style={styles.loading} />}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  video: { width: '100%', height: '100%', backgroundColor: '#000' },
  loading: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
