/** Makes voice messages available as files that the player can open. */
import { lang } from '@/i18n';
import { downloadToPlay } from '@/platform/download';
import { cacheFolder, deleteFile, deleteFolder, filesIn, shownAddress } from '@/platform/files';
import { steadyNow } from '@/platform/time';
import { cacheViewedMedia, mediaSource } from './media-cache';
import { extensionOf, randomDigits } from './outgoing-copies';
import { atSignOut } from './store/session/session-memory';

export interface VoiceFile {
  uri: string;
  /** Releases the file; deletes it if it was downloaded for this playback only. Never throws. */
  release: () => void;
}

const folder = () => `${cacheFolder()}voice-play/`;

const startOfRun = steadyNow();

/** Deletes files that a killed run left behind: there may be private messages among them. */
export async function deleteStrayVoiceFiles(): Promise<void> {
  for (const uri of await filesIn(folder())) {
    const name = uri.slice(uri.lastIndexOf('/') + 1);
    if (parseInt(name, 36) < startOfRun) await deleteFile(uri);
  }
}

atSignOut(() => void deleteFolder(folder()).catch(() => undefined));

const kept = (uri: string): VoiceFile => ({ uri, release: () => undefined });

const isLocal = (uri: string) => /^(?:file|blob|opfs):/.test(uri);

export async function loadVoiceFile(url: string, isProtected: boolean): Promise<VoiceFile> {
  const source = mediaSource(url, isProtected);
  const from = source.uri ?? url;
  if (isLocal(from)) return kept(await shownAddress(from));
  const copy = source.canPersist ? await cacheViewedMedia(url) : null;
  if (copy) return kept(copy);

  const extension = extensionOf(new URL(from).pathname) ?? 'm4a';
  const name = `${steadyNow().toString(36)}-${randomDigits(8)}.${extension}`;
  const uri = await downloadToPlay(from, folder(), name, { 'x-lang': lang, ...source.headers });
  return { uri, release: () => void deleteFile(uri).catch(() => undefined) };
}
