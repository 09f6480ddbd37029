import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';

export interface EmbedPage {
  provider: 'youtube' | 'vimeo';
  /** A page around the provider's player, for a view that shows nothing else, and where it claims to lie. */
  html: string;
  base: string;
  /** The provider's player itself. */
  address: string;
  /** The second to start at. */
  start: number;
  language: string;
  /** Whether that view may go there. */
  mayLoad: (url: string) => boolean;
}

export interface EmbedControl {
  pause(): void;
}

export interface EmbedFrameProps {
  ref?: Ref<EmbedControl>;
  page: EmbedPage;
  /** JSON: how far the video is, or that it can't play. */
  onMessage: (text: string) => void;
  onError: () => void;
}

/** A page has no such name. */
export const appId: string | null = null;

/** Players that can be reached answer sooner. */
const LONGEST_SILENCE_MS = 30_000;
const ASK_AGAIN_MS = 500;

interface State {
  position: number;
  duration: number;
  playing: boolean;
  done: boolean;
}

/** How a provider's player is spoken to from outside its frame. */
interface Protocol {
  address: (page: EmbedPage) => string;
  /** Asks it to tell what happens; repeated until it does. */
  greeting: object[];
  pause: object;
  /** What a message changes; null when it says that the video can't play. */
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
 * The provider's player in a frame of its own. A page around it, as phones have one, would share the app's origin here,
 * and with it all that the app keeps.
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
      if (message.event === 'ready') greet(); // it hears nothing before that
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
      sandbox="allow-scripts allow-same-origin allow-presentation" // nothing leads out of the lesson
      referrerPolicy="strict-origin-when-cross-origin"
      style={{ width: '100%', height: '100%', border: 0, background: '#000' }}
    />
  );
}
