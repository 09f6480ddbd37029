import { isDesktop } from '@/platform/desktop';
import { cacheFolder, deleteFile, fileSize } from '@/platform/files';
import type { PickedVideo } from '@/platform/photo-picker';
import { canCompressVideo, compressVideo, videoShape } from '@/platform/video-compressor';
import {
  copyAddress,
  copyForSending,
  deleteCopies,
  extensionOf,
  moveForSending,
} from '../outgoing-copies';

const MIB = 1024 * 1024;

/** The largest video that is sent in one upload. */
export const CHAT_VIDEO_MAX_BYTES = 95 * MIB;

const ALWAYS_SENT_AS_IS = 8 * MIB;
const MAX_SIDE = 1_280;
const MAX_BITRATE = 2_500_000;
const MIN_BITRATE = 250_000;
const AUDIO_BITRATE = 128_000;
/** Slightly below the largest size, because the encoder only aims at the average bit rate. */
const TARGET_BITS = 93 * MIB * 8;

export interface PreparedVideoRecord {
  uri: string;
  mime: string;
  size: number;
  w: number;
  h: number;
  /** Whole seconds. */
  duration: number;
  /** `uri` is the app's own temporary file. Otherwise it is the user's and is never deleted. */
  compressed: boolean;
}

/** 0 when the file can't be read. */
export const localVideoSize = (uri: string): Promise<number> => fileSize(uri);

function fitsAsIs(size: number, seconds: number, { width, height }: PickedVideo): boolean {
  if (size <= 0 || size > CHAT_VIDEO_MAX_BYTES) return false;
  if (size <= ALWAYS_SENT_AS_IS) return true;
  return (
    seconds > 0 &&
    width > 0 &&
    height > 0 &&
    Math.max(width, height) <= MAX_SIDE &&
    (size * 8) / seconds <= MAX_BITRATE + AUDIO_BITRATE
  );
}

const bitrateFor = (seconds: number): number =>
  seconds > 0
    ? Math.min(
        MAX_BITRATE,
        Math.max(MIN_BITRATE, Math.floor(TARGET_BITS / seconds - AUDIO_BITRATE)),
      )
    : MAX_BITRATE;

export interface PreparationOptions {
  signal: AbortSignal;
  /** Called with the finished part, from 0 to 1. */
  onProgress?: (part: number) => void;
}

/** Makes a picked video fit for sending; returns undefined if cancelled. */
export async function prepareChatVideo(
  picked: PickedVideo,
  { signal, onProgress }: PreparationOptions,
): Promise<PreparedVideoRecord | undefined> {
  if (signal.aborted) return undefined;
  const { uri, mimeType } = picked;
  const size = picked.fileSize ?? (await localVideoSize(uri));
  const seconds = (picked.duration ?? 0) / 1000;
  if (isDesktop || !canCompressVideo || fitsAsIs(size, seconds, picked)) {
    // A video picked as a document comes without its size and duration.
    const isKnown = picked.width > 0 && picked.height > 0;
    const shape = isKnown ? null : await videoShape(uri).catch(() => null);
    return {
      uri,
      mime: mimeType || (extensionOf(uri) === 'mov' ? 'video/quicktime' : 'video/mp4'),
      size,
      w: shape?.width ?? picked.width,
      h: shape?.height ?? picked.height,
      duration: Math.round(seconds || (shape?.duration ?? 0)),
      compressed: false,
    };
  }
  try {
    return await compress(uri, seconds, { signal, onProgress });
  } catch (error) {
    if (signal.aborted) return undefined;
    throw error;
  }
}

/** Throws when cancelled as well, and then leaves no file behind. */
async function compress(
  uri: string,
  seconds: number,
  { signal, onProgress }: PreparationOptions,
): Promise<PreparedVideoRecord> {
  const ensure = (isGood: boolean) => {
    if (!isGood || signal.aborted) throw new Error('video_not_compressed');
  };
  const report = (part: number) => {
    if (!signal.aborted) onProgress?.(Math.min(1, Math.max(0, part)));
  };
  report(0);
  const output = await compressVideo(uri, {
    maxSide: MAX_SIDE,
    bitrate: bitrateFor(seconds),
    onProgress: report,
    signal,
  });
  if (output === uri) throw new Error('video_not_compressed');
  try {
    const size = await localVideoSize(output);
    ensure(size > 0);
    const { width, height, duration } = await videoShape(output);
    ensure(width > 0 && height > 0 && Math.max(width, height) <= MAX_SIDE);
    return {
      uri: output,
      mime: 'video/mp4',
      size,
      w: width,
      h: height,
      duration: Math.round(duration) || Math.round(seconds),
      compressed: true,
    };
  } catch (error) {
    await deleteFile(output).catch(() => undefined);
    throw error;
  }
}

/**
 * Puts a prepared video where it stays until it is sent; returns undefined if cancelled. A file in
 * the app's cache is moved instead of copied.
 */
export async function stageOutgoingVideo(
  prepared: PreparedVideoRecord,
  signal?: AbortSignal,
): Promise<string | undefined> {
  try {
    if (signal?.aborted) return undefined;
    const extension =
      extensionOf(prepared.uri) ?? (prepared.mime === 'video/quicktime' ? 'mov' : 'mp4');
    const bring = prepared.uri.startsWith(cacheFolder()) ? moveForSending : copyForSending;
    const copy = await bring('outgoing-video-v1', prepared.uri, extension);
    if (!signal?.aborted) return copy;
    deleteCopies(copy);
    return undefined;
  } finally {
    releasePreparedVideo(prepared);
  }
}

/** For a prepared video that won't be sent. */
export function releasePreparedVideo({ uri, compressed }: PreparedVideoRecord): void {
  if (compressed) deleteFile(uri).catch(() => undefined);
}

/** Deletes a staged copy; ignores other files. */
export function removeStagedVideo(uri: string | undefined): void {
  if (copyAddress(uri)?.includes('/outgoing-video-v1/')) deleteCopies(uri);
}
