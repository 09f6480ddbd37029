import {
  type CSSProperties,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

export interface VideoControl {
  play(): void;
  pause(): void;
  /** In seconds from the start. */
  seek(to: number): void;
}

export interface VideoViewProps {
  ref?: Ref<VideoControl>;
  uri: string;
  /** The session's headers, for protected videos. */
  headers?: Record<string, string>;
  /** 2 plays twice as fast. */
  rate?: number;
  loops?: boolean;
  onPlaying?: (isPlaying: boolean) => void;
  /** In seconds, about four times a second. The duration is 0 while unknown. */
  onTime?: (position: number, duration: number) => void;
  onError?: () => void;
  /** With the system's own controls. */
  controls?: boolean;
  style?: StyleProp<ViewStyle>;
}

/**
 * The browser's player can't send headers, so a video that needs them is first fetched into memory.
 */
export function useFetched(
  uri: string,
  headers: Record<string, string> | undefined,
  onError: (() => void) | undefined,
): string | undefined {
  const [fetched, setFetched] = useState<{ uri: string; copy: string }>();
  const sent = headers && JSON.stringify(headers); // each render may pass a new object
  const failed = useRef(onError);
  useEffect(() => {
    failed.current = onError;
  });
  useEffect(() => {
    if (!sent) return undefined;
    const request = new AbortController();
    let copy: string | undefined;
    const load = async () => {
      const answer = await fetch(uri, {
        headers: JSON.parse(sent) as Record<string, string>,
        signal: request.signal,
      });
      if (!answer.ok) throw new Error(`status ${answer.status}`);
      copy = URL.createObjectURL(await answer.blob());
      setFetched({ uri, copy });
    };
    load().catch(() => !request.signal.aborted && failed.current?.());
    return () => {
      request.abort();
      if (copy) URL.revokeObjectURL(copy);
    };
  }, [uri, sent]);
  if (!headers) return uri;
  return fetched?.uri === uri ? fetched.copy : undefined;
}

const known = (duration: number) => (Number.isFinite(duration) ? duration : 0);

/** A video that plays only when told to. It has no controls unless `controls` is set. */
export function VideoView(props: VideoViewProps) {
  const { ref, uri, headers, rate = 1, loops = false, controls = false, style } = props;
  const { onPlaying, onTime, onError } = props;
  const video = useRef<HTMLVideoElement>(null);
  const wantsToPlay = useRef(false);
  const src = useFetched(uri, headers, onError);

  const play = () => {
    wantsToPlay.current = true;
    video.current?.play().catch(() => undefined); // browsers may block playback before a press
  };
  useImperativeHandle(ref, () => ({
    play,
    pause() {
      wantsToPlay.current = false;
      video.current?.pause();
    },
    seek(to) {
      if (video.current) video.current.currentTime = to;
    },
  }));
  useEffect(() => {
    if (src && wantsToPlay.current) play(); // `play` was called before the video loaded
  }, [src]);
  useEffect(() => {
    if (video.current) video.current.playbackRate = rate;
  }, [rate, src]);

  const tellTime = () => {
    if (video.current) onTime?.(video.current.currentTime, known(video.current.duration));
  };
  return (
    <video
      ref={video}
      src={src}
      controls={controls}
      controlsList="nodownload"
      loop={loops}
      playsInline
      preload="auto"
      onPlay={() => onPlaying?.(true)}
      onPause={() => onPlaying?.(false)}
      onTimeUpdate={tellTime}
      onDurationChange={tellTime}
      onSeeked={tellTime}
      onError={onError}
      style={{ objectFit: 'contain', ...(StyleSheet.flatten(style) as CSSProperties) }}
    />
  );
}
