import { cacheFolder, deleteFile } from '@/platform/files';
import { type Picture, saveAsJpeg } from '@/platform/pictures';
import { videoFrame } from '@/platform/video-thumbnail';
import {
  copyAddress,
  copyForSending,
  deleteAllCopies,
  deleteCopies,
  extensionOf,
} from '../../outgoing-copies';
import { isPrivateMessage, isProtectedChat } from '../../private-messages';
import type { MessageRecord } from '../../records';
import { atSignOut } from '../session/session-memory';
import { state } from '../state';

atSignOut(deleteAllCopies);

/** Files of private messages and protected chats don't stay on the device. */
export const leavesNoFiles = (message: MessageRecord, chatId: string): boolean =>
  isPrivateMessage(message) || isProtectedChat(state().chats[chatId], chatId);

const deleteQuietly = (uri: string) => void deleteFile(uri).catch(() => undefined);

/** Deletes temporary files; a file that the user picked from elsewhere is left alone. */
export function removeCacheFiles(uris: readonly (string | undefined)[]): void {
  const cache = cacheFolder();
  for (const uri of uris) if (uri?.startsWith(cache)) deleteQuietly(uri);
}

const EXTENSIONS: Partial<Record<MessageRecord['kind'], string>> = {
  image: 'jpg',
  voice: 'm4a',
  video: 'mp4',
};

/** Reading a picked file may never end; nothing waits for it longer than this. */
export const LONGEST_READING_MS = 60_000;

/** Settles with the work, or once it has taken too long; never fails. */
const orTooLong = (work: Promise<unknown>): Promise<void> =>
  new Promise((settle) => {
    const timer = setTimeout(settle, LONGEST_READING_MS);
    const end = () => {
      clearTimeout(timer);
      settle();
    };
    work.then(end, end);
  });

let lastCopy: Promise<unknown> = Promise.resolve();

/** Copies one file at a time, so that the first ones are safe early. */
function copyInTurn(uri: string, extension: string): Promise<string> {
  const copy = lastCopy.then(() => copyForSending('outgoing-file-v1', uri, extension));
  lastCopy = orTooLong(copy);
  return copy;
}

/**
 * Copies the message's files to where they stay until it is sent. Without room for copies, it is
 * sent from the originals.
 */
export async function withKeptFiles<Message extends MessageRecord>(
  message: Message,
): Promise<Message> {
  const keep = async (uri: string | undefined, name = uri) => {
    if (!uri) return undefined;
    const extension =
      extensionOf(name ?? '') ?? extensionOf(uri) ?? EXTENSIONS[message.kind] ?? 'bin';
    return copyAddress(uri) ?? copyInTurn(uri, extension).catch(() => uri);
  };
  const [local_uri, local_thumb] = await Promise.all([
    keep(message.local_uri, message.media?.name),
    keep(message.local_thumb),
  ]);
  return { ...message, ...(local_uri && { local_uri }), ...(local_thumb && { local_thumb }) };
}

/** Deletes the files of a message that leaves the outbox, except the one still shown. */
export function releaseOutgoing(message: MessageRecord, chatId: string, shown?: string): void {
  const files = [message.local_uri, message.local_thumb];
  forgetPoster(message.id);
  deleteCopies(...files.filter((uri) => uri !== shown));
  if (message.kind !== 'video' && leavesNoFiles(message, chatId)) removeCacheFiles(files);
}

interface Format {
  longestSide: number;
  quality: number;
}
const PICTURE: Format = { longestSide: 1600, quality: 0.72 };
const THUMBNAIL: Format = { longestSide: 480, quality: 0.55 };

/** A picture of unknown size isn't scaled. */
function encode(uri: string, w: number, h: number, format: Format): Promise<Picture> {
  const scale = Math.min(1, format.longestSide / Math.max(w, h));
  const size = { width: Math.round(w * scale), height: Math.round(h * scale) };
  return saveAsJpeg(uri, format.quality, scale < 1 ? size : undefined);
}

/** The message fields that preparing a picture changes. */
export type PreparedPicture = Required<Pick<MessageRecord, 'local_uri' | 'local_thumb' | 'media'>>;

async function prepare({ local_uri = '', media }: MessageRecord): Promise<PreparedPicture> {
  const { w = 0, h = 0 } = media ?? {};
  const picture = await encode(local_uri, w, h, PICTURE);
  try {
    const thumbnail = await encode(local_uri, w, h, THUMBNAIL);
    return {
      local_uri: picture.uri,
      local_thumb: thumbnail.uri,
      media: { key: '', w: picture.width, h: picture.height },
    };
  } catch (error) {
    deleteQuietly(picture.uri);
    throw error;
  }
}

/** Whether a picture still has to be prepared for sending; a prepared one has a thumbnail. */
export const isAsPicked = ({ kind, media, local_uri, local_thumb, local_mime }: MessageRecord) =>
  kind === 'image' && !!local_uri && !local_thumb && !local_mime && !media?.key;

const firstWrites = new Set<Promise<unknown>>();

/**
 * Delays the preparation of pictures until `work` is done: on a slow device, the other messages'
 * files would be stored too late.
 */
export async function beforePreparing(work: Promise<unknown>): Promise<void> {
  const written = orTooLong(work);
  firstWrites.add(written);
  void written.then(() => firstWrites.delete(written));
  await work;
}

async function allWritten(): Promise<void> {
  while (firstWrites.size > 0) await Promise.all(firstWrites);
}

const preparations = new Map<string, Promise<PreparedPicture>>();
let lastPreparation: Promise<unknown> = Promise.resolve();

/**
 * Scales and compresses a message's picture, once per message. One picture at a time: an open photo
 * takes much memory.
 */
export function preparedPicture(message: MessageRecord): Promise<PreparedPicture> {
  let preparation = preparations.get(message.id);
  if (!preparation) {
    preparation = lastPreparation.then(allWritten).then(() => prepare(message));
    lastPreparation = orTooLong(preparation);
    preparations.set(message.id, preparation);
  }
  return preparation;
}

export const forgetPreparation = (id: string): void => {
  preparations.delete(id);
};

const FRAME_AT_MS = 500;
const FRAME_WIDTH = 480;
const FRAME_QUALITY = 0.6;

/** A small picture of a local video, as a temporary file. */
export async function videoThumb(uri: string): Promise<string> {
  const frame = await videoFrame(uri, FRAME_AT_MS, FRAME_QUALITY);
  try {
    const size = frame.width > FRAME_WIDTH ? { width: FRAME_WIDTH } : undefined;
    return (await saveAsJpeg(frame.uri, FRAME_QUALITY, size)).uri;
  } finally {
    deleteQuietly(frame.uri);
  }
}

const posters = new Map<string, Promise<string | undefined>>();

/** The thumbnail of an outgoing video, created once; undefined if the device can't read it. */
export function posterOf({ id, local_uri = '' }: MessageRecord): Promise<string | undefined> {
  const poster = posters.get(id) ?? videoThumb(local_uri).catch(() => undefined);
  posters.set(id, poster);
  return poster;
}

function forgetPoster(id: string): void {
  void posters.get(id)?.then((uri) => uri && deleteQuietly(uri));
  posters.delete(id);
}
