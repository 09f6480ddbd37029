/*
 * Streams lessons as HLS from film files on disk. `openStream` creates a session bound to one
 * account and an expiry time, and `sendStream` checks it on each request before sending the index,
 * the playlist of one height or bytes of the film. Playlists name their files relatively, so a
 * player's further requests stay under the same session and pass the same check.
 */
import fs from 'node:fs';
import type { ServerResponse } from 'node:http';
import { refuse } from '../router';
import { inWorld, type World } from '../world';

/** The film that every uploaded lesson shows: three minutes of candles, drawn for this server. */
export const FILM_SECONDS = 180;
/**
 * Each height needs an entry in `WIDTHS` and a film on disk.
 */
export const FILM_HEIGHTS = ['720', '360'];
const WIDTHS: Record<string, number> = { 720: 1280, 360: 640 };
const PLAYLIST = 'application/vnd.apple.mpegurl';

/** The byte ranges of a film's pieces, from its boxes: the head first, then ten seconds each. */
function piecesOf(film: Buffer): { from: number; length: number }[] {
  const starts = [0];
  // An MP4 box starts with its size, header included, in four bytes, followed by a four-letter
  // type, so adding the size leads to the next box. Each `moof` begins a piece, and what precedes
  // the first is the head.
  for (let at = 0; at < film.length; at += film.readUInt32BE(at))
    if (film.toString('latin1', at + 4, at + 8) === 'moof') starts.push(at);
  // A piece ends where the next begins, the last at the end of the film. With `moof` at 1000 and
  // 5000 in 9000 bytes, the lengths are 1000, 4000 and 4000.
  return starts.map((from, i) => ({ from, length: (starts[i + 1] ?? film.length) - from }));
}

/**
 * Shared by all worlds: each film is read from disk once, synchronously, on first use.
 */
const films = new Map<string, Buffer>();
export function filmOf(height: string): Buffer {
  const film = films.get(height) ?? fs.readFileSync(`server/lively/lesson-${height}.mp4`);
  films.set(height, film);
  return film;
}

interface Stream {
  lesson: string;
  account: string;
  expiresAt: number;
}

const streamsOf = inWorld(() => new Map<string, Stream>());
/** How long the URL of a lesson's stream is valid. */
export const streamSettings = inWorld(() => ({ lastsMs: 30 * 60_000 }));

/** `file`: the index, or the whole film in one height. */
export function openStream(world: World, lesson: string, account: string, file = 'index.m3u8') {
  const id = world.newId('ps_');
  const expiresAt = world.now() + streamSettings(world).lastsMs;
  streamsOf(world).set(id, { lesson, account, expiresAt });
  return { url: `${world.api}/stream/${id}/${file}`, expiresAt };
}

const index = (): string[] =>
  FILM_HEIGHTS.flatMap((height) => [
    `#EXT-X-STREAM-INF:BANDWIDTH=${Number(height) * 100},RESOLUTION=${WIDTHS[height]}x${height},CODECS="vp09.00.30.08"`,
    `${height}.m3u8`,
  ]);

function playlist(height: string): string[] {
  // The playing time is divided evenly among the pieces: 18 of them get 10 seconds each, matching
  // the declared target duration.
  const [head, ...pieces] = piecesOf(filmOf(height));
  const range = ({ from, length }: { from: number; length: number }) => `${length}@${from}`;
  return [
    '#EXT-X-TARGETDURATION:10',
    '#EXT-X-PLAYLIST-TYPE:VOD',
    `#EXT-X-MAP:URI="${height}.mp4",BYTERANGE="${range(head!)}"`,
    ...pieces.flatMap((piece) => [
      `#EXTINF:${FILM_SECONDS / pieces.length},`,
      `#EXT-X-BYTERANGE:${range(piece)}`,
      `${height}.mp4`,
    ]),
    '#EXT-X-ENDLIST',
  ];
}

/** Answers GET /stream/{session}/{file}, also for byte ranges. */
export function sendStream(
  world: World,
  [id = '', file = '']: string[],
  account: string | null,
  range: string | undefined,
  response: ServerResponse,
) {
  const stream = streamsOf(world).get(id) ?? refuse(404, 'file_not_found');
  if (account === null) refuse(401, 'unauthorized');
  // Another account's session gets the same answer as an expired one.
  if (account !== stream.account || stream.expiresAt <= world.now()) refuse(403, 'stream_expired');
  // A name that doesn't match leaves `ending` undefined and ends in the 404 below. The height is
  // compared with the known ones before it becomes part of a path.
  const [, height = '', ending] = /^(\w+)\.(m3u8|mp4)$/.exec(file) ?? [];
  response.setHeader('cache-control', 'private, no-store');
  if (ending === 'm3u8' && (height === 'index' || FILM_HEIGHTS.includes(height))) {
    const lines = height === 'index' ? index() : playlist(height);
    response.setHeader('content-type', PLAYLIST);
    return void response.end(['#EXTM3U', '#EXT-X-VERSION:7', ...lines, ''].join('\n'));
  }
  if (ending !== 'mp4' || !FILM_HEIGHTS.includes(height)) refuse(404, 'file_not_found');
  const film = filmOf(height);
  const [, from = '0', to = ''] = /^bytes=(\d+)-(\d*)$/.exec(range ?? '') ?? [];
  // The header's end is inclusive and that of `subarray` is not: `bytes=100-199` gives
  // `subarray(100, 200)`, 100 bytes. An end past the film is cut to its length.
  const part = film.subarray(Number(from), to === '' ? undefined : Number(to) + 1);
  response.writeHead(range === undefined ? 200 : 206, {
    'content-type': 'video/mp4',
    'content-length': part.length,
    'content-range': `bytes ${from}-${Number(from) + part.length - 1}/${film.length}`,
  });
  response.end(part);
}
