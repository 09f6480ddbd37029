import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';

export interface EmbedPage {
  provider: 'youtube' | 'vimeo';
  /** A page with only the provider's player, for the web view on phones, and its base address. */
  html: string;
  base: string;
  /** The address of the provider's player. */
  address: string;
  /** The second to start at. */
  start: number;
  language: string;
  /** Whether the web view may open this address. */
  mayLoad: (url: string) => boolean;
}

export interface EmbedControl {
  pause(): void;
}

export interface EmbedFrameProps {
  ref?: Ref<EmbedControl>;
  page: EmbedPage;
  /** Gets JSON: the playback state, or an error. */
  onMessage: (text: string) => void;
  onError: () => void;
}

/** A browser page has no application id. */
export const appId: string | null = null;

/** A reachable player answers sooner. */
const LONGEST_SILENCE_MS = 30_000;
const ASK_AGAIN_MS = 500;

interface State {
  position: number;
  duration: number;
  playing: boolean;
  done: boolean;
}

/** The messages to and from a provider's player. */
interface Protocol {
  address: (page: EmbedPage) => string;
  /** Subscribes to the player's events; repeated until it answers. */
  greeting: object[];
  pause: object;
  /** The state changes in a message; null if the video can't play. */
  read: (message: Record<string, unknown>, before: State) => Partial<State> | null;
}

const field = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {};
const number = (value: unknown, otherwise: number) =>
  typeof value === 'number' && Number.isFinite(value) ? value : otherwise;

const YOUTUBE_ENDED = 0;
const YOUTUBE_PLAYING = 1;

const PROTOCOLS: Record<EmbedPage['provider'], Protocol> = {
  youtube: {
    address: ({ address, start, language }) => {
      const parameters = { enablejsapi: '1', playsinline: '1', fs: '0', hl: language };
      const more = new URLSearchParams({
        ...parameters,
        start: `${start}`,
        origin: location.origin,
      });
      return `${address}?${more.toString()}`;
    },
    greeting: [
      { event: 'listening', id: 'lesson', channel: 'widget' },
      { event: 'command', func: 'addEventListener', args: ['onError'] },
    ],
    pause: { event: 'command', func: 'pauseVideo', args: [] },
    read: ({ event, info }, before) => {
      if (event === 'onError') return null;
      const { currentTime, duration, playerState } = field(info);
      const state = number(playerState, before.playing ? YOUTUBE_PLAYING : -1);
      return {
        position: number(currentTime, before.position),
        duration: number(duration, before.duration),
        playing: state === YOUTUBE_PLAYING,
        done: playerState === YOUTUBE_ENDED,
      };
    },
  },
  vimeo: {
    address: ({ address, start }) => `${address}#t=${start}s`,
    greeting: ['play', 'pause', 'seeked', 'timeupdate', 'ended', 'error'].map((value) => ({
      method: 'addEventListener',
      value,
    })),
    pause: { method: 'pause' },
    read: ({ event, data }, before) => {
      if (event === 'error') return null;
      const { seconds, duration } = field(data);
      const turned = { play: true, pause: false, ended: false }[String(event)];
      return {
        position: number(seconds, before.position),
        duration: number(duration, before.duration),
        playing: turned ?? before.playing,
        done: event === 'ended',
      };
    },
  },
};

function parse(data: unknown): Record<string, unknown> {
  if (typeof data !== 'string') return field(data);
  try {
    return field(JSON.parse(data));
  } catch {
    return {};
  }
}

/**
 * The provider's player in an iframe. Phones wrap it in an HTML page; here, such a page would share
 * the app's origin and could read all its data.
 */
export function EmbedFrame({ ref, page, onMessage, onError }: EmbedFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const isLoaded = useRef(false);
  const protocol = PROTOCOLS[page.provider];
  const { origin } = new URL(page.address);
  const tell = (message: object) =>
    frame.current?.contentWindow?.postMessage(JSON.stringify(message), origin);
  useImperativeHandle(ref, () => ({ pause: () => tell(protocol.pause) }));

  const greet = useEffectEvent(() => protocol.greeting.forEach(tell));
  const report = useEffectEvent((message: object) => onMessage(JSON.stringify(message)));
  const fail = useEffectEvent(onError);
  useEffect(() => {
    let state: State = { position: page.start, duration: 0, playing: false, done: false };
    const asking = setInterval(() => isLoaded.current && greet(), ASK_AGAIN_MS);
    const silence = setTimeout(() => fail(), LONGEST_SILENCE_MS);
    const hear = (event: MessageEvent) => {
      if (event.origin !== origin || event.source !== frame.current?.contentWindow) return;
      clearInterval(asking);
      clearTimeout(silence);
      const message = parse(event.data);
      if (message.event === 'ready') greet(); // it ignores earlier messages
      const change = protocol.read(message, state);
      if (change) state = { ...state, ...change };
      report(change ? state : { error: true });
    };
    addEventListener('message', hear);
    return () => {
      clearInterval(asking);
      clearTimeout(silence);
      removeEventListener('message', hear);
    };
  }, [origin, page, protocol]);

  return (
    <iframe
      ref={frame}
      title={page.provider}
      src={protocol.address(page)}
      onLoad={() => (isLoaded.current = true)}
      allow="autoplay; encrypted-media"
      sandbox="allow-scripts allow-same-origin allow-presentation" // no links out of the lesson
      referrerPolicy="strict-origin-when-cross-origin"
      style={{ width: '100%', height: '100%', border: 0, background: '#000' }}
    />
  );
}
