import type Hls from 'hls.js';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { needed } from './needed-code';
import { useFetched } from './video-view';

/** The playback state, which every lesson player reports about once a second. */
export interface PlaybackSample {
  /** In seconds, like `duration`, which is 0 while unknown. */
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
  /** "hls" for a stream; all others are single files. */
  contentType: string;
  /** Sent only to the origin of `uri`. */
  headers?: Record<string, string>;
  /** Only the first value counts, also for `autoplay`. */
  startAt: number;
  autoplay: boolean;
  /** The maximum height; absent if there is no choice. */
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

/**
 * Plays a stream: with the browser's own player if no headers and no choice of quality are needed,
 * otherwise with hls.js.
 */
async function openStream(
  video: HTMLVideoElement,
  { uri, headers, quality, startAt }: LessonVideoProps,
  fail: () => void,
  /** Called when the qualities are known. */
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
      // Segments may come from other servers, which must not get the headers.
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
      // Offline, the buffered part plays on. hls.js retries a few times, then gives up.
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
  library.nextLevel = most; // drops the buffer, so that the choice shows at once
  library.loadLevel = -1; // automatic, so that a slow connection can go lower
}

/** Plays a lesson's video with the browser's controls, except those that lead out of the lesson. */
export function NativeLessonVideo(props: LessonVideoProps) {
  const { ref, uri, contentType, headers, startAt, autoplay, quality, onSample } = props;
  /** Until the video can be controlled. After that, the browser itself shows when it is loading. */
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
  /** Reset by `pause`: a video that loads late must not start after the user has left. */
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
    // Browsers may block playback before a press.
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
  // On a slow phone, the file may load or fail before the listeners are attached.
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
        onSeeking={() => tell()} // a reloaded video resumes here, even if this part never loaded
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
