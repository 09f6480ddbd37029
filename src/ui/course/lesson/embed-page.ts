/*
 * Builds the web page that plays a YouTube or Vimeo video inside the app, and reads what that page
 * reports. `embedPage` checks the id, key and start before they are written into the HTML, and
 * returns the page with a rule for which addresses may load. Inside it, the provider's script
 * drives the player and posts position, length and state as JSON. `readMessage` turns each post
 * into a sample, so the field names on both sides must stay the same.
 */
import { lang } from '@/i18n';
import { BRAND } from '@/lib/brand';
import type { EmbedPage } from '@/platform/embed-frame';
import type { PlaybackSample } from '@/platform/lesson-video';

export interface Embed {
  provider: 'youtube' | 'vimeo';
  /** The video's id at the provider. */
  id: string;
  /** The key of an unlisted video at Vimeo. */
  hash?: string | null;
  /** In seconds. */
  startAt: number;
}

const YOUTUBE = 'https://www.youtube.com';
const VIMEO = 'https://player.vimeo.com';

/**
 * Whatever isn't listed is refused, so a new kind of resource needs its own entry here. Inline
 * script and style are allowed because the page carries its own.
 */
const POLICY = [
  "default-src 'none'",
  "style-src 'unsafe-inline'",
  `script-src 'unsafe-inline' ${YOUTUBE} https://s.ytimg.com ${VIMEO}`,
  `frame-src ${YOUTUBE} ${VIMEO}`,
].join('; ');

/** Both providers' scripts use these to report to the app. */
const SHARED = `
  const post = (message) => window.ReactNativeWebView?.postMessage(JSON.stringify(message));
  const fail = () => post({ error: true });
  const report = (position, duration, playing, done = false) => post({ position, duration, playing, done });
  const load = (address, loaded) => {
    const script = document.createElement('script');
    script.onload = loaded;
    script.onerror = fail;
    script.src = address;
    document.head.append(script);
  };`;

/**
 * The provider's script calls `onYouTubeIframeAPIReady` by that name, so it is set before the
 * script loads. The position is polled each second while the video plays; state changes report at
 * once, and the end also sends `done`.
 */
const youtube = (videoId: string, start: number, origin: string) => `
<div id="player"></div>
<script>${SHARED}
  let player;
  let isPlaying = false;
  const tell = (done) => report(player.getCurrentTime(), player.getDuration(), isPlaying, done);
  window.pauseLesson = () => player?.pauseVideo?.();
  window.onYouTubeIframeAPIReady = () => {
    player = new YT.Player('player', {
      width: '100%',
      height: '100%',
      videoId: ${JSON.stringify(videoId)},
      playerVars: ${JSON.stringify({ playsinline: 1, fs: 0, start, hl: lang, origin })},
      events: {
        onReady: () => tell(),
        onError: fail,
        onStateChange: ({ data }) => {
          isPlaying = data === YT.PlayerState.PLAYING;
          tell(data === YT.PlayerState.ENDED);
        },
      },
    });
  };
  setInterval(() => isPlaying && tell(), 1000);
  load('${YOUTUBE}/iframe_api');
</script>`;

/**
 * Here the player's events bring the position, so no timer is needed. The start is set after
 * `ready`; if that seek fails, the video stays usable from its beginning. `address` goes into an
 * attribute as it is, so it must be built from checked parts.
 */
const vimeo = (address: string, start: number) => `
<iframe id="player" src="${address}" allow="autoplay; encrypted-media" referrerpolicy="strict-origin-when-cross-origin"></iframe>
<script>${SHARED}
  let player;
  let isPlaying = false;
  const tell = ({ seconds, duration }, done) => report(seconds, duration, isPlaying, done);
  const turn = (plays, done) => (state) => {
    isPlaying = plays;
    tell(state, done);
  };
  window.pauseLesson = () => player?.pause().catch(() => undefined);
  load('${VIMEO}/api/player.js', async () => {
    player = new Vimeo.Player(document.getElementById('player'));
    player.on('play', turn(true));
    player.on('pause', turn(false));
    player.on('seeked', (state) => tell(state));
    player.on('timeupdate', (state) => tell(state));
    player.on('ended', turn(false, true));
    player.on('error', fail);
    try {
      await player.ready();
      if (${start} > 0) await player.setCurrentTime(${start}).catch(() => undefined);
      report(await player.getCurrentTime(), await player.getDuration(), false);
    } catch {
      fail();
    }
  });
</script>`;

/**
 * The style sizes `#player` to the whole page, so each body must give its player that id.
 */
const page = (body: string) => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta name="referrer" content="strict-origin-when-cross-origin">
<meta http-equiv="Content-Security-Policy" content="${POLICY}">
<style>html, body, #player { width: 100%; height: 100%; margin: 0; border: 0; overflow: hidden; background: #000; }</style>
</head>
<body>${body}
</body>
</html>`;

/** A page around the provider's player. Inserts only values that have the form of an id. */
export function embedPage({ provider, id, hash, startAt }: Embed, appId: string | null): EmbedPage {
  // Whole seconds from 0 up: 12.9 becomes 12, while -3 and NaN become 0.
  const start = Number.isFinite(startAt) ? Math.max(0, Math.floor(startAt)) : 0;
  // The page's own address. Its origin is also given to the YouTube player, so both must come from
  // this value.
  const base = `https://${appId ?? BRAND.package}/`;
  const isYouTube = provider === 'youtube';
  // An id of the wrong form becomes empty instead of throwing. `mayLoad` then refuses the
  // provider's address.
  const videoId = (isYouTube ? /^[\w-]{11}$/ : /^\d+$/).test(id) ? id : '';
  const place = isYouTube ? `${YOUTUBE}/embed/${videoId}` : `${VIMEO}/video/${videoId}`;
  // A malformed key is left out. A valid one follows `?dnt=1`: the id 123 with the key ab1 ends in
  // `/video/123?dnt=1&h=ab1`.
  const secret = hash && /^[\w-]+$/.test(hash) ? `&h=${hash}` : '';
  const address = isYouTube ? place : `${place}?dnt=1${secret}`;
  return {
    provider,
    base,
    address,
    start,
    language: lang,
    html: page(isYouTube ? youtube(videoId, start, new URL(base).origin) : vimeo(address, start)),
    // The query and fragment are cut off before comparing, because the player adds its own
    // parameters. Another video's path doesn't match.
    mayLoad: (url) =>
      url === base ||
      url === 'about:blank' ||
      (videoId !== '' && url.split(/[?#]/, 1)[0] === place),
  };
}

/** Parses a message of the page. Null if it is anything else. */
export function readMessage(text: string): PlaybackSample | 'error' | null {
  let message: Record<string, unknown> | null;
  try {
    message = JSON.parse(text) as Record<string, unknown> | null;
  } catch {
    // Text that isn't JSON is ignored, not reported as a failure of the video.
    return null;
  }
  // Comes before the check of the numbers, since an error message has none.
  if (message?.error === true) return 'error';
  const { position, duration, playing, done } = message ?? {};
  // Also drops a sample whose time wasn't a number in the page: JSON writes NaN as null.
  if (!Number.isFinite(position) || !Number.isFinite(duration)) return null;
  return {
    position: position as number,
    duration: duration as number,
    playing: playing === true,
    done: done === true,
  };
}
