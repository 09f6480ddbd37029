import { useEffect, useState } from 'react';
import { lang } from '@/i18n';
import { isDesktop } from '@/platform/desktop';
import {
  canKeepMedia,
  deleteAllKeptMedia,
  deleteKeptMedia,
  keptMediaNames,
  keptMediaUri,
  writeKeptMedia,
} from '@/platform/kept-media';
import { dateNow } from '@/platform/time';
import { API } from './api';
import { inTime } from './ask';
import { kvGet, kvSet, MEDIA_CACHE_LIMIT_KEY } from './db';
import { isProtectedMedia, mediaHeaders } from './media';

/**
 * Keeps public media that the user has seen on the phone. Protected media are never written to this
 * cache. On any failure, media load from the network.
 */
export const MEDIA_CACHE_LIMITS = [0, 256, 512, 1024, 2048] as const;

const DEFAULT_LIMIT_MB = 512;
const MB = 1_048_576;
const MOST_FILES = 5_000;
const AT_ONCE = 2;
/** A repeated view is saved only if the last saved one is older than this. */
const TOUCH_MS = 60_000;
const INDEX_KEY = 'viewedMediaIndex';
const FILE_NAME = /^[a-z0-9]+-[a-z0-9]+\.[a-z0-9]{1,8}$/;

/** The hosts that GIFs come from, set by the build. */
const GIF_ORIGINS = (process.env.EXPO_PUBLIC_GIF_MEDIA_HOSTS ?? '')
  .split(',')
  .filter(Boolean)
  .map((host) => `https://${host.trim()}/`);

interface ViewedMediaEntry {
  name: string;
  size: number;
  viewedAt: number;
}

let index: Map<string, ViewedMediaEntry> | undefined;
let reconciled = false;

/** Counts clearings: a download started before the latest one isn't kept. */
let generation = 0;

const entries = () => (index ??= new Map(kvGet<[string, ViewedMediaEntry][]>(INDEX_KEY) ?? []));

const saveIndex = () => kvSet(INDEX_KEY, [...entries()]);

export function getViewedMediaLimit(): number {
  const stored = kvGet<number>(MEDIA_CACHE_LIMIT_KEY);
  return MEDIA_CACHE_LIMITS.some((limit) => limit === stored)
    ? (stored as number)
    : DEFAULT_LIMIT_MB;
}

const limitBytes = () => getViewedMediaLimit() * MB;

/** Compares strings only: it runs for every picture, and parsing URLs is slow on phones. */
export function canCacheUrl(url: string): boolean {
  if (!url.startsWith('https:') || url.includes('#')) return false;
  if (url.startsWith(`${API}/m/`)) return !url.includes('?') && !isProtectedMedia(url);
  return GIF_ORIGINS.some((origin) => url.startsWith(origin));
}

export function isPublicResponse(cacheControl: string | null): boolean {
  const directives = (cacheControl ?? '')
    .toLowerCase()
    .split(',')
    .map((directive) => directive.trim().split('=')[0]?.trim());
  return (
    directives.includes('public') &&
    !directives.some((name) => name === 'private' || name === 'no-store' || name === 'no-cache')
  );
}

/** Brings the index and the folder in line, once per run. */
function reconcile(): void {
  if (reconciled) return;
  const held = entries();
  const strays = new Set(keptMediaNames());
  for (const [url, { name }] of held) {
    if (!canCacheUrl(url) || !FILE_NAME.test(name) || !strays.delete(name)) held.delete(url);
  }
  strays.forEach(deleteKeptMedia);
  reconciled = true;
  saveIndex();
}

/** Deletes the least recently viewed files until both limits hold; returns the bytes left. */
function trimTo(bytes: number, files = MOST_FILES): number {
  reconcile();
  const held = entries();
  let size = [...held.values()].reduce((sum, entry) => sum + entry.size, 0);
  if (size <= bytes && held.size <= files) return size;
  const oldestFirst = [...held].sort(([, a], [, b]) => a.viewedAt - b.viewedAt);
  for (const [url, entry] of oldestFirst) {
    if (size <= bytes && held.size <= files) break;
    deleteKeptMedia(entry.name);
    held.delete(url);
    size -= entry.size;
  }
  saveIndex();
  return size;
}

/** Stores the limit in MB and returns the bytes in use; 0 clears the cache. */
export async function setViewedMediaLimit(limit: number): Promise<number> {
  kvSet(MEDIA_CACHE_LIMIT_KEY, limit);
  if (limit > 0) return trimTo(limitBytes());
  if (!(await clearViewedMediaCache())) throw new Error('cache_clear_failed');
  return 0;
}

export const viewedMediaSize = async (): Promise<number> => trimTo(limitBytes());

function lookup(url: string): { entry: ViewedMediaEntry; uri: string } | undefined {
  const entry = entries().get(url);
  const uri = entry && FILE_NAME.test(entry.name) ? keptMediaUri(entry.name) : null;
  return entry && uri ? { entry, uri } : undefined;
}

const mayKeep = (url: string, isProtected: boolean) =>
  canKeepMedia && !isProtected && getViewedMediaLimit() > 0 && canCacheUrl(url);

/** The address of the cached copy, or null. Never downloads. */
export function cachedMediaUri(url: string, isProtected = false): string | null {
  try {
    return mayKeep(url, isProtected) ? (lookup(url)?.uri ?? null) : null;
  } catch {
    return null;
  }
}

interface Job {
  controller: AbortController;
  result: Promise<string | null>;
  start: () => void;
}
const jobs = new Map<string, Job>();
const waiting: Job[] = [];
let running = 0;

/** Returns the cached copy's address, after a download if necessary; null if it can't be kept. */
export async function cacheViewedMedia(url: string, isProtected = false): Promise<string | null> {
  try {
    if (!mayKeep(url, isProtected)) return null;
    reconcile();
    const found = lookup(url);
    if (found) {
      const before = found.entry.viewedAt;
      found.entry.viewedAt = dateNow();
      if (found.entry.viewedAt - before > TOUCH_MS) saveIndex();
      return found.uri;
    }
  } catch {
    return null;
  }
  return (jobs.get(url) ?? addJob(url)).result;
}

function addJob(url: string): Job {
  const controller = new AbortController();
  const asked = generation;
  let settle: (uri: string | null) => void = () => undefined;
  const job: Job = {
    controller,
    result: new Promise((resolve) => {
      settle = resolve;
    }),
    start() {
      if (controller.signal.aborted) return settle(null);
      running += 1;
      void download(url, controller, asked).then((uri) => {
        running -= 1;
        if (jobs.get(url) === job) jobs.delete(url);
        settle(uri);
        startWaiting();
      });
    },
  };
  jobs.set(url, job);
  waiting.push(job);
  startWaiting();
  return job;
}

function startWaiting(): void {
  while (running < AT_ONCE && waiting.length > 0) waiting.shift()?.start();
}

const randomName = (url: string) => {
  const [, extension = 'bin'] = /^[^?]*\.([A-Za-z0-9]{1,8})(?:\?|$)/.exec(url) ?? [];
  const random = Math.random().toString(36).slice(2, 12) || '0';
  return `${dateNow().toString(36)}-${random}.${extension.toLowerCase()}`;
};

async function download(
  url: string,
  controller: AbortController,
  asked: number,
): Promise<string | null> {
  const name = randomName(url);
  /** Aborts a stalled download, which would block those queued behind it. */
  const arriving = <Part>(part: Promise<Part>) => inTime(part, undefined, () => controller.abort());
  let body: ReadableStreamDefaultReader<Uint8Array> | undefined;
  try {
    const request = fetch(url, {
      headers: { 'x-lang': lang },
      credentials: 'omit',
      redirect: 'error',
      signal: controller.signal,
    });
    const response = await arriving(request);
    const reader = response.body?.getReader();
    body = reader;
    const declared = Number(response.headers.get('content-length') ?? 0);
    const isWanted = (size: number) => size <= limitBytes() && generation === asked;
    const isPublic = isPublicResponse(response.headers.get('cache-control'));
    if (response.status !== 200 || !reader || !isPublic || !isWanted(declared)) {
      throw new Error('not_kept');
    }
    const size = await store(name, () => arriving(reader.read()), isWanted);
    const isWhole = !declared || response.headers.has('content-encoding') || size === declared;
    if (size === 0 || !isWhole || !isWanted(size)) throw new Error('not_kept');
    trimTo(limitBytes() - size, MOST_FILES - 1);
    entries().set(url, { name, size, viewedAt: dateNow() });
    saveIndex();
    return keptMediaUri(name);
  } catch {
    body?.cancel().catch(() => undefined);
    discard(name);
    return null;
  }
}

function discard(name: string): void {
  try {
    deleteKeptMedia(name);
  } catch {
    // deleted when the next run first uses the cache
  }
}

/** Writes chunk by chunk, so that a file is never held in memory as a whole. */
async function store(
  name: string,
  read: () => Promise<ReadableStreamReadResult<Uint8Array>>,
  isWanted: (size: number) => boolean,
): Promise<number> {
  const file = writeKeptMedia(name);
  let size = 0;
  try {
    for (let chunk = await read(); !chunk.done; chunk = await read()) {
      size += chunk.value.length;
      if (!isWanted(size)) throw new Error('not_kept');
      file.write(chunk.value);
    }
    file.finish();
  } catch (error) {
    file.abandon();
    throw error;
  }
  return size;
}

/** Empties the cache; returns false if that failed. */
export async function clearViewedMediaCache(): Promise<boolean> {
  generation += 1;
  for (const { controller } of jobs.values()) controller.abort();
  jobs.clear();
  for (const job of waiting.splice(0)) job.start();
  try {
    deleteAllKeptMedia();
    index = new Map();
    saveIndex();
    return true;
  } catch {
    return false;
  }
}

export interface MediaSourceRecord {
  uri: string | undefined;
  headers: Record<string, string> | undefined;
  protected: boolean;
  canPersist: boolean;
}

export function mediaSource(
  url: string | null | undefined,
  isProtected = false,
): MediaSourceRecord {
  if (!url) return { uri: undefined, headers: undefined, protected: false, canPersist: false };
  const guarded = isProtected || isProtectedMedia(url);
  const canPersist = canKeepMedia && !isDesktop && !guarded && canCacheUrl(url);
  return {
    uri: (canPersist && cachedMediaUri(url)) || url,
    headers: guarded ? mediaHeaders(url, isProtected) : undefined,
    protected: guarded,
    canPersist,
  };
}

/** The source for a view. Caches what is shown for the next time. */
export function useViewedMedia(
  url: string | null | undefined,
  { protected: isProtected = false, active = true, cacheOnView = true } = {},
): MediaSourceRecord {
  // Held as state, because a new source object would make the view load again.
  const [held, setHeld] = useState(() => ({
    url,
    isProtected,
    source: mediaSource(url, isProtected),
  }));
  let current = held;
  if (held.url !== url || held.isProtected !== isProtected) {
    current = { url, isProtected, source: mediaSource(url, isProtected) };
    setHeld(current);
  }
  const { canPersist } = current.source;
  useEffect(() => {
    if (url && active && cacheOnView && canPersist) void cacheViewedMedia(url);
  }, [url, active, cacheOnView, canPersist]);
  return current.source;
}
